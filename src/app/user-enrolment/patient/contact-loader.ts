import { Service, inject } from '@angular/core';
import { isSameId } from '../../core/helpers/ids';
import { ConcurrentChanges } from '../../core/ui/concurrent-changes';
import { Failures } from '../../core/ui/failures';
import { AlternateContactsClient } from '../../patients';
import { EarlierTry } from '../flows/earlier-try';
import { EnrolmentDialogs } from '../flows/enrolment-dialogs';
import { nameWithBirth } from '../flows/invitation';
import { contactDraftOf } from './patient-drafts';
import type { PatientEntry } from './patient-entry';
import { contactFieldNames } from './patient-fields';

/** Brings a patient's listed contact up to date: the form was filled from the row of a list. */
@Service()
export class ContactLoader {
  private readonly contacts = inject(AlternateContactsClient);
  private readonly concurrent = inject(ConcurrentChanges);
  private readonly dialogs = inject(EnrolmentDialogs);
  private readonly earlierTry = inject(EarlierTry);
  private readonly failures = inject(Failures);

  /** For each save: false if it would undo somebody else's changes, or if nobody can tell. */
  async maySave(entry: PatientEntry): Promise<boolean> {
    const known = entry.record?.selectedAlternateContact;
    if (!known) return this.mayAdd(entry);
    const rows = await this.failures.answerOf(this.contacts.getAlternateContacts(known.patientId));
    if (!rows) return false;
    const row = rows.find(({ userId }) => isSameId(userId, known.userId));
    if (!row) {
      this.dialogs.tell({ key: 'MESSAGES.CONTACT_IS_GONE' });
      return false;
    }
    const latest = contactDraftOf(row);
    const form = { ...entry.contactInput(), latest, ...contactFieldNames };
    const merged = await this.concurrent.merge(form);
    if (merged) entry.renewContact(latest, merged);
    return !!merged;
  }

  /** An earlier try may have stored the contact, though its answer was lost. */
  private async mayAdd(entry: PatientEntry): Promise<boolean> {
    const { patientUid, sent, sentContact } = entry;
    if (!sentContact) return true;
    // A new patient was stored with the contact, or neither was.
    const patientId = patientUid ?? (sent ? await this.earlierTry.find(entry, sent) : '');
    if (!patientId) return patientId === '';
    const rows = await this.failures.answerOf(this.contacts.getAlternateContacts(patientId));
    const name = nameWithBirth(sentContact);
    const row = rows?.find((one) => nameWithBirth(one) === name);
    if (!row) return !!rows;
    const isMeant = await this.dialogs.askToGoOn(name);
    if (isMeant) entry.goOnWith(row);
    return isMeant;
  }
}
