import { Component, inject, input } from '@angular/core';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CallButton } from '../calls/call-button';
import { FilterButton } from '../filter/filter-button';
import { LinkModeButton } from '../link-mode/link-mode-button';
import { RoomSwitches } from '../page/room-switches';
import { ParticipantsButton } from '../participants/participants-button';
import { SubjectLine } from '../subject/subject-line';
import { SelectionHead } from '../tagging/selection-head';
import { TagSelection } from '../tagging/tag-selection';
import { TranslateButton } from '../translation/translate-button';
import { RoomKind } from './room-kind';

/** The bar below the title: the filter, the subject, and what can be done with the room. */
@Component({
  selector: 'app-room-bar',
  imports: [
    CallButton,
    FilterButton,
    LinkModeButton,
    ParticipantsButton,
    RoomKind,
    SelectionHead,
    SubjectLine,
    TranslateButton,
  ],
  templateUrl: './room-bar.html',
  styleUrl: './room-bar.scss',
})
export class RoomBar {
  /** Until then the bar only keeps its place, so that the messages show sooner. */
  readonly showsControls = input(true);

  protected readonly selection = inject(TagSelection);
  protected readonly switches = inject(RoomSwitches);
  protected readonly showRoomActions = !inject(TenantSettings).isAppLessHomeLoggedIn();
}
