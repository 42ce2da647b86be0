import { Injectable, computed, effect, inject, untracked } from '@angular/core';
import { RoomHistory } from '../history/room-history';
import { RoomMembers } from '../members/room-members';
import { Room } from './room';

/** Only the server knows which members a title names, so it is asked again when they have changed. */
@Injectable()
export class RoomTitle {
  constructor() {
    const { currentUser } = inject(Room);
    const history = inject(RoomHistory);
    const members = inject(RoomMembers);
    const present = computed(() => {
      const ids = members.roomUsers().map(({ userId }) => Number(userId));
      // Who has been removed would be refused, and is told of it already.
      return ids.includes(currentUser) ? ids.sort().join() : '';
    });
    let named = '';
    effect((onCleanup) => {
      const isChanged = named && present() !== named;
      named = present();
      if (!named || !isChanged) return;
      const request = untracked(() => history.refreshTitle());
      onCleanup(() => request.unsubscribe());
    });
  }
}
