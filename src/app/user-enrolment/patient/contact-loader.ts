import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { isSameId } from '../../core/helpers/ids';
import { ConcurrentChanges } from '../../core/ui/concurrent-changes';
import { Failures } from '../../core/ui/failures';
import { AlternateContact, AlternateContactsClient } from '../../patients';
import { EnrolmentDialogs } from '../flows/enrolment-dialogs';
import { EnrolmentSettings } from '../flows/enrolment-settings';
import { isSamePerson } from '../flows/same-person';
import { ContactDraft, contactDraftOf } from './patient-drafts';
import type { PatientEntry } from './patient-entry';
import { contactFieldNames } from './patient-fields';

/** Father and son may have one name. An earlier try has stored what it sent. */
function isAsTyped(row: AlternateContact, typed: ContactDraft): boolean {
  const { email, relation } = contactDraftOf(row);
  return !!isSamePerson(row, typed) && email === typed.email && relation === typed.relation;
}

/** Brings a patient's listed contact up to date: the form was filled from the row of a list. */
@Service()
export class ContactLoader {
  private readonly contacts = inject(AlternateContactsClient);
  private readonly concurrent = inject(ConcurrentChanges);
  private readonly dialogs = inject(EnrolmentDialogs);
  private readonly failures = inject(Failures);
  private readonly settings = inject(EnrolmentSettings);

  /** For each save: false if it would undo somebody else's changes, or if nobody can tell. */
  async maySave(entry: PatientEntry): Promise<boolean> {
    const listed = entry.record?.selectedAlternateContact;
    const { loaded, input } = entry.contactInput();
    // A new one may be in the list by now, though no answer came or the invitation failed.
    const known = entry.triedContact ?? (listed && loaded);
    const patientId = listed?.patientId ?? entry.patientUid ?? entry.inviteUserDetails()?.userid;
    if (!known) return true;
    // Their patient was somebody else, or they are a caregiver, who has no record before they join.
    if (!patientId || !(listed || this.settings.hasAlternateContacts())) {
      return (await this.isMeant(entry, known)) !== undefined;
    }
    const rows = await this.failures.answerOf(this.contacts.getAlternateContacts(patientId));
    if (!rows) return false;
    const row = rows.find((one) =>
      listed ? isSameId(one.userId, listed.userId) : isAsTyped(one, known),
    );
    if (!row && listed) {
      this.dialogs.tell({ key: 'MESSAGES.CONTACT_IS_GONE' });
      return false;
    }
    const isMeant = await this.isMeant(entry, known);
    // A contact who isn't in the list was another patient's, or never stored.
    if (!isMeant || !row) return isMeant !== undefined;
    if (!listed) {
      entry.goOnWith(row);
      return true;
    }
    const latest = contactDraftOf(row);
    const merged = await this.concurrent.merge({ loaded, input, latest, ...contactFieldNames });
    if (merged) entry.renewContact(latest, merged);
    return !!merged;
  }

  /** Forgets a known contact whom the form isn't about any more; nothing if the question is closed. */
  private async isMeant(entry: PatientEntry, known: ContactDraft): Promise<boolean | undefined> {
    const isEdited = entry.record?.type === AppConstants.editAlternate;
    const isMeant = isEdited || (await this.dialogs.isAbout(known, entry.contactInput().input));
    if (isMeant === false) entry.forgetContact();
    return isMeant;
  }
}
