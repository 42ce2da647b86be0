import { Injectable, computed, inject, linkedSignal, signal } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import type { Id } from '../../core/helpers/ids';
import { toNumberArray } from '../../core/helpers/lists';
import type { AdmissionRecord } from '../../core/people/admission-choice';
import type { ChosenPerson } from '../records';
import { admittedPatient, hasNoAccount, isOfPatient, userIdOf } from './person-rules';
import { RequestDraft } from './request-draft';
import type { PersonKind, StepBeforeSource } from './source-rules';

/** A choice, and what its field says of it. */
export interface Choice<T> {
  value: T;
  text: string;
}

interface Choices {
  recipient?: Choice<ChosenPerson>;
  patient?: Choice<ChosenPerson>;
  associate?: Choice<ChosenPerson>;
  admission?: Choice<string>;
  /** Who else gets the completed document. */
  copies?: Choice<Id[]>;
}

interface Locks {
  /** The person who told the document's site. */
  disablePatientorRecipient?: boolean;
  disableRecipientField?: boolean;
  disablePatientAdmission?: boolean;
}

const { defaultInteractionMethod, interactionChannel, magicLink, patientValue } = AppConstants;

/** The people of the request that is being prepared, with their sites, locks and channel. */
@Injectable()
export class ChosenPeople {
  private readonly draft = inject(RequestDraft);

  private readonly chosen = signal<Choices>({});
  private readonly locks = signal<Locks>({});

  /** The person who was chosen last, in whatever role. */
  selectedRecipient?: ChosenPerson;
  /** The site of the document, and the sites that the chooser's filter had. */
  selectedSite: number[] = [];
  selectedSites: number[] = [];

  readonly allowPersonalSignature = signal(
    this.draft.hasType && this.draft.documentType.allowPersonalSignature,
  );

  readonly choices = this.chosen.asReadonly();
  readonly data = computed(() => {
    const { recipient, patient, associate, admission } = this.chosen();
    return {
      allowPersonalSignature: this.allowPersonalSignature(),
      recipient: recipient?.value,
      patient: patient?.value,
      associate: associate?.value,
      patientAdmissionId: admission?.value,
    };
  });

  /** A recipient without an account can be reached by a link only. */
  private readonly isLinkOnly = computed(
    () => this.draft.enableApplessMode && !!hasNoAccount(this.data().recipient),
  );
  /** How the recipient gets the document. What the sender chose holds while it can reach them. */
  readonly interactionMethod = linkedSignal<string>(() =>
    this.isLinkOnly() ? magicLink : defaultInteractionMethod,
  );
  /** In the order in which forms and calls ask. */
  readonly interactionMethodValues = computed(() => {
    const [link, app] = interactionChannel;
    return this.isLinkOnly() ? [link] : [app, link];
  });
  readonly showsChannel = computed(
    () => this.draft.enableApplessMode && hasNoAccount(this.data().recipient) !== undefined,
  );

  readonly admissionId = computed(() =>
    this.draft.isMultiAdmissions ? this.chosen().admission?.value : undefined,
  );
  readonly admittedPatient = computed(() => admittedPatient(this.draft.documentType, this.data()));

  /**
   * Why a field takes no taps, if it doesn't. With one site nothing depends on the order of the
   * choices.
   */
  readonly locked = computed(() => {
    const locks = this.draft.enableMultiSite ? this.locks() : {};
    const byPatient = this.draft.documentType.allowAssociatePatient;
    const byFile = locks.disablePatientorRecipient ? 'MESSAGES.FILE_DECIDES' : '';
    const first = this.chosen().patient ? 'MESSAGES.ADMISSION_FIRST' : 'MESSAGES.PATIENT_FIRST';
    return {
      recipient: (!byPatient && byFile) || (locks.disableRecipientField ? first : ''),
      patient: byPatient ? byFile : '',
      admission: locks.disablePatientAdmission ? 'MESSAGES.FILE_DECIDES' : '',
    };
  });

  choose(kind: PersonKind, person: ChosenPerson, text: string): void {
    const { patient: former, recipient } = this.data();
    // The recipient was looked for among the people of the former patient, or among all.
    const isOtherPatient = former && Number(userIdOf(former)) !== Number(userIdOf(person));
    const isMisfit = isOtherPatient || (recipient && !isOfPatient(recipient, person));
    this.change({
      [kind]: { value: person, text },
      ...(kind === patientValue && isMisfit && { recipient: undefined }),
    });
  }

  chooseAdmission({ admissionId, admissionName = '' }: AdmissionRecord): void {
    this.change({ admission: { value: String(admissionId), text: admissionName } });
  }

  chooseCopies(copies: Choice<Id[]>): void {
    this.change({ copies });
  }

  forget(what: keyof Choices): void {
    this.change({ [what]: undefined });
    // An empty field that takes no taps could never be filled.
    if (what === 'admission') this.lock({ disablePatientAdmission: false });
  }

  /** With several sites, those who were chosen for one patient may be at the wrong one. */
  resetAllPatientDependentData(): void {
    if (this.selectedSites.length > 1) this.change({ recipient: undefined, associate: undefined });
  }

  /** What a chooser leaves out stays as it is. */
  takeSites(result: { selectedSite?: unknown; selectedSites?: unknown }): void {
    const [site, sites] = [result.selectedSite, result.selectedSites].map(toNumberArray);
    if (site.length) this.selectedSite = site;
    if (sites.length) this.selectedSites = sites;
  }

  lock(locks: Locks): void {
    this.locks.update((before) => ({ ...before, ...locks }));
  }

  lockBeforeSource({ locksRecipient }: StepBeforeSource): void {
    // With a patient chosen already, only another one would open the field again.
    if (locksRecipient && !this.chosen().patient) this.lock({ disableRecipientField: true });
  }

  private change(changes: Choices): void {
    this.chosen.update((before) => ({ ...before, ...changes }));
  }
}
