/*
 * Draws one chat message by turning its stored markup into DOM nodes and putting them straight
 * into the host element, as the template is empty. An effect replaces the whole content when the
 * markup input changes, handing shownMarkup the reader's id, token and button names. Clicks are
 * caught once on the host, so the nodes that come and go need no listeners of their own.
 */
import {
  Component,
  ElementRef,
  ViewEncapsulation,
  effect,
  inject,
  input,
  untracked,
} from '@angular/core';
import { defineCustomElement } from 'ionicons/components/ion-icon.js';
import { addIcons } from 'ionicons';
import { cloudDownload } from 'ionicons/icons';
import { SharedService } from '../../core/state/shared-service';
import { TextService } from '../../core/ui/text-service';
import { MessageFiles } from './message-files';
import { shownMarkup } from './shown-markup';

defineCustomElement();
addIcons({ cloudDownload });

/** The text of a chat message, with its mentions, quotes, links and files. */
@Component({
  selector: 'app-message-text',
  template: '',
  styleUrl: './message-text.scss',
  // The elements inside come from the message, not from a template.
  encapsulation: ViewEncapsulation.None,
  host: { class: 'outside-markup', '(click)': 'files.chatItemClick($event)' },
})
export class MessageText {
  /** As it is stored. */
  readonly markup = input.required<string>();

  protected readonly files = inject(MessageFiles);

  constructor() {
    const box = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const shared = inject(SharedService);
    const texts = inject(TextService);
    const labels = {
      open: (name: string) => texts.translate('BUTTONS.OPEN_FILE', { name }),
      download: (name: string) => texts.translate('BUTTONS.DOWNLOAD_FILE', { name }),
    };
    effect(() => {
      // Untracked, so this read doesn't tie the effect to the user's data; a new token is picked
      // up at the next run.
      const user = untracked(shared.userData);
      // Without a user the id is NaN, which equals no mention's target, so no mention is marked as
      // the reader's.
      const reader = { userId: Number(user?.userId), token: user?.authenticationToken, labels };
      box.replaceChildren(shownMarkup(this.markup(), reader));
    });
  }
}
