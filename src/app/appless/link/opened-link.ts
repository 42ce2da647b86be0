import { Injectable, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { escapeHtml } from '../../core/helpers/escape-html';
import { CommonService } from '../../core/ui/common-service';
import { invalidLinkText, type Flow } from './flows';
import type { ApplessConfiguration } from './link.records';
import { readLink } from './read-link';

const refusalId = 'link-refusal';
const lostOnTheWay = 'ERROR_MESSAGES.TECHNICAL_DIFFICULTY_TRY_AGAIN';

/** The link that opened the verification page, and what the page says while it shows no form. */
@Injectable()
export class OpenedLink {
  private readonly common = inject(CommonService);
  private readonly route = inject(ActivatedRoute).snapshot;

  readonly link = readLink(this.route.data['applessFor'] as Flow, this.route.queryParams);
  /** A translation key or a server's own words. */
  readonly verificationMessage = signal('');
  readonly isDeadEnd = signal(false);
  /** Of a home link, whose user is not known before the check. */
  readonly clinic = signal<Pick<ApplessConfiguration, 'tenantId' | 'tenantName'>>({});
  /** The link may be good: its check was lost on the way. */
  readonly mayRetry = signal(false);

  endWith(message?: string, mayRetry = message === lostOnTheWay): void {
    this.mayRetry.set(mayRetry);
    this.verificationMessage.set(message || invalidLinkText);
    this.isDeadEnd.set(true);
  }

  showMessage(message?: string): void {
    this.common.showMessage(escapeHtml(message || invalidLinkText), { id: refusalId });
  }

  /** It would stay until it is tapped, over the next try and the page that follows. */
  withdrawMessage(): void {
    this.common.dismissPopover(refusalId);
  }
}
