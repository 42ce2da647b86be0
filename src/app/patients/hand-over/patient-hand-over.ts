import { Service, computed, inject } from '@angular/core';
import { generateUniqueId } from '../../core/helpers/ids';
import { SharedService } from '../../core/state/shared-service';
import type { PatientDataList, PatientRecord, WireNumber } from '../search/patient-search.records';
import type { PatientContext, PatientNewInfo, UserTag } from './patient-context';

/** What the contact's form is to do for the patient. */
export type ContactTask = Required<Pick<PatientNewInfo, 'type'>> &
  Pick<PatientNewInfo, 'alternateContacts' | 'selectedAlternateContact'>;

/**
 * What the pages of the user center hand to each other. It keeps copies, and ends with the session.
 */
@Service()
export class PatientHandOver {
  private readonly shared = inject(SharedService);
  private readonly context = this.shared.ofSession<PatientContext | undefined>(undefined);
  private readonly record = this.shared.ofSession<PatientRecord | PatientNewInfo | undefined>(
    undefined,
  );
  private readonly sessionStamp = this.shared.ofSession('');

  /** The kind of the add and invite page that was opened last, which writes it. */
  readonly userPage = this.shared.ofSession<'add' | 'invite' | undefined>(undefined);
  /** A contact's invitation began in the contact list of the add page, and leads back there. */
  readonly inviteFromAdd = this.shared.ofSession(false);
  /** The sites of the search form, joined by commas. */
  readonly patientSearchSiteIds = this.shared.ofSession('');
  /** Written by `PatientSearchClient`. */
  readonly patientDataList = this.shared.ofSession<PatientDataList | undefined>(undefined);

  /** The record that the add and invite page is to start from. */
  readonly inviteUserData = this.record.asReadonly();
  readonly patientNewInfo = computed(() => {
    const record = this.record();
    return record && 'registrationType' in record ? record : this.context()?.patientNewInfo;
  });
  readonly virtualPatientdata = computed(() => this.context()?.virtualPatientdata);
  readonly selectedTag = computed(() => this.context()?.selectedTag ?? []);

  /** Nothing when the context is another patient's. */
  contextOf(patientId: WireNumber | undefined): PatientContext | undefined {
    const context = this.context();
    return context && String(context.patientNewInfo.userid) === String(patientId)
      ? context
      : undefined;
  }

  /** Begins work on a patient: nothing that was handed over before holds any more. */
  setContext(context: PatientContext | undefined): void {
    this.context.set(structuredClone(context));
    this.record.set(undefined);
    this.inviteFromAdd.set(false);
  }

  /** Tags that come after another patient was opened are dropped. */
  setTags(patientId: WireNumber, tags: readonly UserTag[]): void {
    const context = this.contextOf(patientId);
    if (context) this.context.set({ ...context, selectedTag: structuredClone(tags) });
  }

  handOverPatient(context: PatientContext, patient: PatientRecord, type: string): void {
    this.setContext(context);
    this.record.set(structuredClone({ ...patient, type }));
  }

  handOverContact(context: PatientContext, task: ContactTask): void {
    this.setContext(context);
    this.record.set(structuredClone({ ...context.patientNewInfo, ...task }));
  }

  /** For the add and invite page, once it has read the record. The patient's context stays. */
  endHandOver(): void {
    this.record.set(undefined);
  }

  /**
   * Marks a navigation state as this session's. The browser keeps such states in its history, where
   * the Back button of the next user would find them.
   */
  stamped<State extends object>(state: State): State & { stamp: string } {
    if (!this.sessionStamp()) this.sessionStamp.set(generateUniqueId());
    return { ...state, stamp: this.sessionStamp() };
  }

  isStamped(state: object): boolean {
    return 'stamp' in state && state.stamp === this.sessionStamp();
  }
}
