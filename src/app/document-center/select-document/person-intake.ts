/*
 * Converts a picked, found or newly created person into a copy with one site and a display text,
 * and stores it as recipient, associate or patient. Choosers and the filing center come in by
 * separate entry points, which also decide what is forgotten and which fields are locked. Both
 * look up the site's registration id in the background and note it on the stored objects
 * afterwards. The person must therefore be set as selectedRecipient or patient before the lookup
 * starts.
 */
import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { isPresent } from '../../core/helpers/blank';
import type { Id } from '../../core/helpers/ids';
import { toNumberArray } from '../../core/helpers/lists';
import type { AdmissionRecord } from '../../core/people/admission-choice';
import { SharedService } from '../../core/state/shared-service';
import { getPatientDisplayName } from '../../core/ui/display-names';
import { TextService } from '../../core/ui/text-service';
import type { PersonChoice } from '../choosers/chooser.records';
import type { ChosenPerson } from '../records';
import { ChosenPeople } from './chosen-people';
import { hasNoAccount, isRolePatient } from './person-rules';
import { contactText, createdPatientText, foundPatientText, statusText } from './person-texts';
import { RequestDraft } from './request-draft';
import { asksFor, signerDecidesSite, type PersonKind } from './source-rules';

const { associate, patientValue, recipient } = AppConstants;

/** Turns what the choosers hand back into the people of the request. */
@Injectable()
export class PersonIntake {
  private readonly activities = inject(ActivityService);
  private readonly draft = inject(RequestDraft);
  private readonly graphql = inject(GraphqlService);
  private readonly people = inject(ChosenPeople);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  /**
   * Field initializers run in order, so this has to stay below the injected texts.
   */
  private readonly mrn = this.texts.translate('GENERAL.MRN');

  takeFromChooser(kind: PersonKind, result: PersonChoice): void {
    const { people, draft } = this;
    const type = draft.documentType;
    const person = result.recipient
      ? this.addedPatient(result.recipient)
      : this.listedPerson(result.data ?? {}, result.alternateIndex);
    // The add-patient screen names no site, and the former patient's would decide the folder.
    if (result.recipient) people.selectedSite = [];
    // Comes before the check of the type, because a person who is not asked for still decides the
    // site.
    people.takeSites(result);
    if (!asksFor(kind, type)) return;
    people.selectedRecipient = person;
    if (!(draft.isMultiAdmissions && isRolePatient(people.data().recipient))) {
      void this.fetchSiteRegistrationId(person.siteId);
    }
    if (!signerDecidesSite(type, draft.enableMultiSite)) {
      // The recipients of a patient who has admissions depend on the one that is chosen next.
      const awaitsAdmission = draft.isMultiAdmissions && kind === patientValue;
      // Maria from the list keeps the recipient locked until her admission is chosen. A patient
      // who was just created opens the field at once.
      people.lock({ disableRecipientField: awaitsAdmission && !person.createdPatientDetails });
    }
    // The admission belongs to the patient, or to the recipient if the type associates none.
    // Picking anyone else leaves it alone.
    if (kind === (type.allowAssociatePatient ? patientValue : recipient))
      people.forget('admission');

    people.choose(
      kind,
      person,
      (kind === associate ? person.displayName : person.displayText) ?? '',
    );
    if (kind === patientValue) people.resetAllPatientDependentData();
  }

  /** The filing center has asked for a person only in order to know the site's folder. */
  takeFromFilingCenter(
    listed: ChosenPerson | undefined,
    alternateIndex?: number,
    admission?: AdmissionRecord,
  ): void {
    const { people, draft } = this;
    const type = draft.documentType;
    const bySigner = signerDecidesSite(type, draft.enableMultiSite);
    const byPatient = draft.enableMultiSite && type.allowAssociatePatient;
    // With nobody listed, or a type whose site neither signer nor patient decides, not even the
    // locks change.
    if (!isPresent(listed) || !(bySigner || byPatient)) return;
    // The patient is locked from here on, so nothing else would open the recipient's field.
    people.lock({ disablePatientorRecipient: true, disableRecipientField: false });
    people.forget('copies');
    // Has to precede chooseAdmission below, or the admission that came along would be lost.
    people.forget('admission');
    if (draft.isMultiAdmissions && admission?.admissionId) {
      people.chooseAdmission(admission);
      people.lock({ disablePatientAdmission: true });
    }
    // If both could decide the site, the signer takes precedence.
    if (bySigner) this.takeSigner(listed, alternateIndex);
    else this.takePatient(listed);
  }

  /** The id is noted on those who are chosen now, whoever is by the time of the answer. */
  async fetchSiteRegistrationId(siteId: Id | undefined): Promise<void> {
    // Only the first id is looked up. No id, or 0, means no request.
    const [id] = toNumberArray(siteId);
    if (!this.draft.enableMultiSite || !id) return;
    // Collected before waiting, so a later choice does not get this site's id.
    const asked = [this.people.selectedRecipient, this.people.data().patient];
    // A failed request becomes undefined and is recorded like an answer without a site, so callers
    // need not wait or catch.
    const answer = await firstValueFrom(
      this.graphql.siteDetails(id, this.people.admissionId()),
    ).catch(() => undefined);
    const site = answer?.data.getSiteDetails;
    if (!site) {
      const { signatureRequest: type, fetchSiteRegistrationId: name } = ActivityNames;
      this.activities.trackActivity({ type, name, des: ActivityNames.siteIdNotFound });
      return;
    }
    for (const person of asked) if (person) person.siteRegistrationId = site.registrationId;
  }

  private takeSigner(listed: ChosenPerson, alternateIndex?: number): void {
    const { people } = this;
    const person = this.listedPerson(listed, alternateIndex);
    // Fills a missing site from the current selection before the lookup needs it. This writes to
    // the copy, not to the listed row.
    person.siteId ||= people.selectedSite[0];
    people.selectedRecipient = person;
    void this.fetchSiteRegistrationId(person.siteId);
    if (!this.draft.documentType.allowRecipientRoles) {
      people.choose(associate, person, person.displayName ?? '');
      return;
    }
    const name = getPatientDisplayName(this.texts, person, recipient);
    // A contact's text was already built by listedPerson; anyone else gets their name and account
    // status.
    const text = person.alternate
      ? person.displayText
      : `${name} ${statusText(!!hasNoAccount(person))}`;
    people.choose(recipient, person, text ?? '');
  }

  private takePatient(listed: ChosenPerson): void {
    // The patient list gives a ready text, the add-patient screen does not.
    const isListed = !!listed.displayText && !listed.createdPatientDetails;
    const person = isListed ? this.listedPerson(listed) : this.addedPatient(listed);
    const site = isListed ? (listed.sitename ?? listed.site_name) : undefined;
    // Joins only what is there: 'Maria' with site 'North' gives 'Maria - North', and without a
    // site just 'Maria'.
    this.people.choose(
      patientValue,
      person,
      [person.displayText, site].filter(Boolean).join(' - '),
    );
    void this.fetchSiteRegistrationId(person.siteId);
  }

  /**
   * Returns a copy in either case, since the site and registration id are written onto it later.
   * An index without a contact, such as -1, yields the person themselves.
   */
  private listedPerson(listed: ChosenPerson, alternateIndex = -1): ChosenPerson {
    const alternate = listed.alternateContacts?.[alternateIndex];
    if (!alternate) return { ...listed };
    return { ...listed, alternate, displayText: contactText(alternate, this.mrn) };
  }

  /**
   * Without creation details the person was found, and the first of their sites is used unless one
   * is set. With details, those override the outer fields: userid 900, siteIds '7' and userType 3
   * become userId 900, siteId '7' and role 3.
   */
  private addedPatient(added: ChosenPerson): ChosenPerson {
    const { createdPatientDetails: details, displayname = '' } = added;
    if (!details) {
      const siteId = added.siteId ?? toNumberArray(added.siteIds)[0];
      const displayText = foundPatientText(added, this.mrn);
      return { ...added, siteId, displayText };
    }
    const { userid: userId, siteIds: siteId, userType: role } = { ...added, ...details };
    // siteId may still be a string here, hence the conversion before comparing.
    const site = this.shared.userData()?.mySites?.find(({ id }) => id === Number(siteId));
    // Undefined means that no site applies; an empty name means that the site is not among the
    // user's own.
    const siteName = this.draft.enableMultiSite && siteId ? (site?.name ?? '') : undefined;
    const displayText = createdPatientText(displayname, details, this.mrn, siteName);
    return { ...added, ...details, userId, siteId, role, displayText };
  }
}
