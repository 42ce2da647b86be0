/*
 * The page on which a bulk message is written, addressed and sent. Text, priority and files live
 * in `BulkDraft`, which outlasts a change to the other kind, while recipients and sites belong to
 * this page and end with it. The recipients come from a modal that gets its own last list back at
 * each opening. On Send all of it is gathered into one message, which `BulkSender` first checks
 * and then sends; only a success empties the page.
 */
import { Component, DestroyRef, computed, inject, signal } from '@angular/core';
import { FormField, form, required } from '@angular/forms/signals';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { attach, chatbubbleOutline, close } from 'ionicons/icons';
import { RoutePaths } from '../../core/constants/route-paths';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { getPriorities, getPriority } from '../../core/inbox/message-priority';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { PageWithInput } from '../../core/unsent/unsaved-input';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { priorityIcons } from '../../shared-ui/search-bar/message-marks';
import { SitesComponent } from '../../shared-ui/sites/sites-component';
import { FlagSheet } from '../flags/flag-sheet';
import { BulkDraft } from './bulk-draft';
import type { BulkKind } from './bulk-message';
import { BulkSender } from './bulk-sender';
import { Recipient, marked } from './recipients';
import { RecipientsListComponent, RecipientsListResult } from './recipients-list-component';

/** Writes one message to many: a broadcast to tags and roles, or a masked message to people. */
@Component({
  selector: 'app-send-bulk-messages',
  imports: [
    FieldComponent,
    FooterComponent,
    FormField,
    HeaderComponent,
    IonContent,
    IonIcon,
    SitesComponent,
    TranslatePipe,
  ],
  providers: [BulkSender],
  templateUrl: './send-bulk-messages-page.html',
  styleUrl: './send-bulk-messages-page.scss',
})
export class SendBulkMessagesPage implements PageWithInput {
  protected readonly draft = inject(BulkDraft);
  private readonly sender = inject(BulkSender);
  private readonly sheet = inject(FlagSheet);
  private readonly modals = inject(Modals);

  /** The router makes a new page for another `type`. */
  private readonly kind = inject(ActivatedRoute).snapshot.params['type'] as BulkKind;
  /** The whole list as it was last returned, to be handed back at the next opening. */
  private selectedRecipients: readonly Recipient[] = [];
  /**
   * The ticked rows of `selectedRecipients`, and the ones that a message goes to. Both have to be
   * updated together.
   */
  private readonly recipients = signal<readonly Recipient[]>([]);

  protected readonly isBroadcast = this.kind === 'broadcast';
  protected readonly title = this.isBroadcast ? 'TITLES.BROADCAST' : 'TITLES.MASKED';
  protected readonly selectedSiteIds = signal<readonly number[]>([]);
  /**
   * The form works directly on the draft's signal, so what is typed needs no copying back. Its
   * validity is not asked at sending: `mayBeSent` decides, and wants a subject for a masked
   * message only.
   */
  protected readonly messageSendForm = form(this.draft.written, (path) => {
    required(path.subject);
    required(path.message);
  });
  /**
   * A recipient without a name shows as a dash, so that it doesn't vanish between two commas.
   */
  protected readonly chooseRecipients = computed(() =>
    this.recipients()
      .map(({ name }) => name || '-')
      .join(', '),
  );
  /**
   * The first of the CSS classes doubles as the name of the icon. `text` is undefined when no
   * priority has the draft's key.
   */
  protected readonly priority = computed(() => {
    const classes = getPriority(this.draft.priority());
    const level = getPriorities().find(({ key }) => key === this.draft.priority());
    return { classes, icon: classes.split(' ')[0], text: level?.text };
  });

  constructor() {
    addIcons({ ...priorityIcons, 'chat-outline': chatbubbleOutline, attach, close });
    // Counts this page among the users of the draft, which is cleared when the last of them is
    // destroyed. `inject` needs an injection context, so this belongs in the constructor.
    this.draft.keepFor(inject(DestroyRef));
  }

  hasUnsavedInput(): boolean {
    // The recipients are not part of the draft, so they have to be asked for separately.
    return this.draft.hasContent() || this.recipients().length > 0;
  }

  /** What has been written goes along to the other kind. */
  leadsOnTo(url: string): boolean {
    const { broadCastMessage, maskedMessage } = RoutePaths;
    // The whole URL has to match: one with a query string is not taken for the other kind.
    return [broadCastMessage, maskedMessage].some((path) => path === url);
  }

  protected readonly presentRecipientsModal = oneAtATime(async () => {
    const result = await this.modals.ask<RecipientsListResult>({
      component: RecipientsListComponent,
      label: 'TITLES.CHOOSE_RECIPIENTS',
      componentProps: {
        isBroadcast: this.isBroadcast,
        choosedRecipientIds: this.selectedRecipients,
      },
    });
    // Without a result the earlier choice stays untouched.
    if (!result) return;
    this.selectedRecipients = result.data ?? [];
    // Done with nothing ticked is a choice as well, and leaves the message without recipients.
    if (result.data) this.recipients.set(result.data.filter(({ checked }) => checked));
  });

  protected onSelectFile(input: HTMLInputElement): void {
    // Copied into an array before the reset below, which empties the input's own list of files.
    this.draft.addFiles([...(input.files ?? [])]);
    // Or picking the same file again would be no change.
    input.value = '';
  }

  protected async presentActionSheetPriority(): Promise<void> {
    const priority = await this.sheet.choosePriority();
    // Closing the sheet without a choice keeps the present priority.
    if (priority) this.draft.priority.set(priority);
  }

  protected readonly sendMessage = oneAtATime(async () => {
    // Read once, so that the checks, the upload and the request work on the same values even if
    // the user goes on typing while they wait.
    const bulk = {
      ...this.draft.written(),
      kind: this.kind,
      recipients: this.recipients(),
      siteIds: this.selectedSiteIds(),
      priorityId: this.draft.priority(),
      files: this.draft.files(),
    };
    // `send` runs only after `mayBeSent` has agreed. When either gives false, the draft and the
    // recipients stay, and the user can try again.
    if (!(await this.sender.mayBeSent(bulk)) || !(await this.sender.send(bulk))) return;
    this.draft.clear();
    // Has to come before the recipients are emptied, since they name the rows to untick. The list
    // itself is kept, so the next opening shows it without ticks and needs no new request.
    this.selectedRecipients = marked(this.selectedRecipients, this.recipients(), false);
    this.recipients.set([]);
  });
}
