import { NgModule, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { RouterModule } from '@angular/router';
import { delay, filter, switchMap, take } from 'rxjs';
import { IdleTime } from '../core/helpers/idle-time';
import { SharedService } from '../core/state/shared-service';
import { prepareMarkup } from './markup/shown-markup';
import { ChatPage } from './page/chat-page';

/** The page after a sign-in comes first, also while it waits for its answers. */
const prepareDelayMs = 1000;

@NgModule({ imports: [RouterModule.forChild([{ path: ':chatRoomId', component: ChatPage }])] })
export class ChatPageModule {
  /** Runs when the area is preloaded, so that the first room need not wait for it. */
  constructor() {
    const idle = inject(IdleTime);
    toObservable(inject(SharedService).userData)
      .pipe(
        filter(Boolean),
        take(1),
        delay(prepareDelayMs),
        switchMap(() => idle.next()),
      )
      .subscribe(prepareMarkup);
  }
}
