/*
 * Turns one participant record into the avatar address, name, role and details for the template,
 * each worked out again when `user` is replaced. The wording rules live in the functions of
 * participant-chips. Whether the chip is open or removed is decided outside and only shown here as
 * classes on the host element.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { calendarOutline, callOutline, idCardOutline, peopleOutline } from 'ionicons/icons';
import { ServerPaths } from '../../core/constants/server-paths';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { getAvatarSrc } from '../../shared-ui/avatar/avatar-src';
import { OutOfOfficeStatusDirective } from '../../shared-ui/out-of-office-status/out-of-office-status-directive';
import type { ChatParticipant } from '../chat-records';
import { participantDetails, participantName, staffRole } from './participant-chips';

/** One person in the participants sheet. The buttons between its tags stand at its end. */
@Component({
  selector: 'app-participant-chip',
  imports: [IonIcon, OutOfOfficeStatusDirective, TranslatePipe],
  templateUrl: './participant-chip.html',
  styleUrl: './participant-chip.scss',
  host: { role: 'listitem', '[class.removed]': 'isRemoved()', '[class.open]': 'isOpen()' },
})
export class ParticipantChip {
  readonly user = input.required<ChatParticipant>();
  /** Not below a heading that does. */
  readonly namesRole = input(false);
  readonly isRemoved = input(false);
  readonly isOpen = input(false);
  /**
   * Carries no value, so the listener has to know which chip it belongs to.
   */
  readonly toggled = output();

  /**
   * Read once at creation. The computed name follows changes of `user`, but not a later change of
   * the signed-in user's data.
   */
  private readonly reader = inject(SharedService).userData();
  private readonly texts = inject(TextService);

  protected readonly mayOpen = !inject(TenantSettings).loggedUserIsPatient();
  protected readonly avatarSrc = computed(() => getAvatarSrc({ avatar: this.user().avatar }));
  protected readonly name = computed(() => participantName(this.texts, this.user(), this.reader));
  /**
   * False without `namesRole` and undefined where `staffRole` gives no role, so the value is to be
   * tested for truth before it is shown.
   */
  protected readonly role = computed(() => this.namesRole() && staffRole(this.user()));
  protected readonly details = computed(() => participantDetails(this.user()));

  constructor() {
    addIcons({ calendarOutline, callOutline, idCardOutline, peopleOutline });
  }

  /**
   * The browser gives `src` back as an absolute address, hence the comparison by its end. Without
   * the check, a fallback picture that fails to load would be set again and again.
   */
  protected replacePicture(picture: HTMLImageElement): void {
    const { noImage } = ServerPaths;
    if (!picture.src.endsWith(noImage)) picture.src = noImage;
  }
}
