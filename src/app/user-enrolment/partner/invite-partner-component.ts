import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { Component, computed, effect, inject, linkedSignal, output } from '@angular/core';
import { TextService } from '../../core/ui/text-service';
import { mobileOf } from '../flows/requests';
import { ReviewGroup, ReviewStepComponent } from '../fields/review-step-component';
import { startAtTop } from '../fields/start-at-top';
import { DelegateeStepComponent } from './delegatee-step-component';
import { PartnerEntry } from './partner-entry';
import { PartnerFlows } from './partner-flows';
import { PartnerStepComponent, roleLabel } from './partner-step-component';

/** Adds or invites a partner, or the staff whom a provider delegates to. */
@Component({
  selector: 'app-invite-partner',
  imports: [DelegateeStepComponent, PartnerStepComponent, ReviewStepComponent],
  providers: [PartnerEntry, PartnerFlows],
  template: `
    @switch (entry.step()) {
      @case ('partner') {
        <app-partner-step />
      }
      @case ('delegatee') {
        <app-delegatee-step />
      }
      @case ('review') {
        <app-review-step
          [groups]="review()"
          (submitted)="finalSubmit()"
          (previous)="entry.stepBack()"
          (cancelled)="entry.cancel()"
        />
      }
    }
  `,
})
export class InvitePartnerComponent {
  /** True while the user moves forward through the later steps; any step back shows the tabs. */
  readonly hideSegment = output<boolean>();

  private readonly flows = inject(PartnerFlows);
  private readonly texts = inject(TextService);
  protected readonly entry = inject(PartnerEntry);

  /**
   * Recomputed whenever a form or the selected role changes. The delegatee's mobile is put
   * together with the partner's countryIsoCode, as in the staff check and the invitation, so the
   * user reviews the number under the same country.
   */
  protected readonly review = computed<ReviewGroup[]>(() => {
    const partner = this.entry.invitePartnerForm().value();
    const delegatee = this.entry.delegatedStaffForm().value();
    const ofRole = (key: string) =>
      roleLabel(this.texts, this.entry.selectedPartnerRole()?.name, key);
    return [
      {
        facts: [
          { label: ofRole('LABELS.FIRST_NAME'), value: partner.firstName },
          { label: ofRole('LABELS.LAST_NAME'), value: partner.lastName },
          { label: ofRole('LABELS.MOBILE'), value: mobileOf(partner) },
          { label: ofRole('LABELS.EMAIL'), value: partner.email },
        ],
      },
      {
        facts: [
          { label: 'LABELS.DELEGATED_STAFF_FIRST_NAME', value: delegatee.firstName },
          { label: 'LABELS.DELEGATED_STAFF_LAST_NAME', value: delegatee.lastName },
          {
            label: 'LABELS.MOBILE',
            value: mobileOf({ ...delegatee, countryIsoCode: partner.countryIsoCode }),
          },
          { label: 'LABELS.EMAIL', value: delegatee.email },
        ],
      },
    ];
  });

  protected readonly finalSubmit = oneAtATime(() => this.flows.finalSubmit());

  constructor() {
    startAtTop(this.entry.step);
    const hasMovedOn = linkedSignal<string, boolean>({
      source: this.entry.step,
      // Needs the previous step, which a plain computed cannot see. Partner to delegatee gives
      // true, and so does delegatee to review. Review back to delegatee gives false, because the
      // previous source is 'review'; going on to review once more gives true.
      computation: (step, previous) => step !== 'partner' && previous?.source !== 'review',
    });
    // The effect also runs once at the start, so the parent first receives false.
    effect(() => this.hideSegment.emit(hasMovedOn()));
  }

  hasUnsavedInput(): boolean {
    return this.entry.hasUnsavedInput();
  }

  stepBack(): boolean {
    return this.entry.stepBack();
  }
}
