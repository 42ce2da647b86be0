/*
 * Turns the message input into nodes inside the host. An effect passes each non-empty message to
 * previewOf, and show then puts in either the cleaned markup or an icon with a translated label,
 * replacing what was there before.
 */
import { Directive, ElementRef, effect, inject, input } from '@angular/core';
import { addIcons } from 'ionicons';
import { defineCustomElement } from 'ionicons/components/ion-icon.js';
import { documentSharp, documentTextSharp, imageSharp, videocamSharp } from 'ionicons/icons';
import { TextService } from '../../core/ui/text-service';
import { previewOf } from './message-preview';

/** Fills its host with a one-line preview of a chat message. */
@Directive({ selector: '[dirParseMessageToHtml]', host: { class: 'outside-markup' } })
export class ParseMessageToHtmlDirective {
  readonly dirParseMessageToHtml = input<string | null>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly texts = inject(TextService);

  constructor() {
    // The icon is made with createElement, not in a template, so its element must be registered
    // here.
    defineCustomElement();
    addIcons({ documentSharp, documentTextSharp, imageSharp, videocamSharp });
    effect(() => {
      const message = this.dirParseMessageToHtml();
      // An empty or null message leaves the earlier preview standing.
      if (message) this.show(message);
    });
  }

  private show(message: string): void {
    const preview = previewOf(message);
    if ('content' in preview) {
      // This moves the nodes out of the fragment, so a preview can be shown once.
      this.host.replaceChildren(preview.content);
      return;
    }
    const icon = document.createElement('ion-icon');
    icon.setAttribute('name', preview.icon);
    icon.setAttribute('aria-hidden', 'true');
    // The label goes in as a text node and is not parsed as markup.
    this.host.replaceChildren(icon, ` ${this.texts.translate(preview.label)}`);
  }
}
