import { isBlank, isPresent, isTrueValue } from '../../core/helpers/blank';
import { formatCalendarDay } from '../../core/helpers/dates';
import { getAlternateContactDisplayName } from '../../core/ui/display-names';
import type { TextService } from '../../core/ui/text-service';
import type { ListedContact, ListedPerson } from './chooser.records';

type Texts = Pick<TextService, 'translate'>;

/** A line of a chooser: a person, or one of the contacts under them. */
export interface PersonLine {
  id: string;
  checkboxId: string;
  text: string;
  person: ListedPerson;
  /** -1 for the person's own line. */
  alternateIndex: number;
  /** A tap chooses, says why it can't, or does nothing. */
  state: 'open' | 'unreachable' | 'heading';
  /** Why somebody can't be reached. */
  reason: string;
}

export interface LineRules {
  textOf(person: ListedPerson): string;
  /** Recipients have to be reached; patients and staff are only named. */
  checksContact: boolean;
  showsContacts: boolean;
}

export function personLines(
  texts: Texts,
  people: readonly ListedPerson[],
  { textOf, checksContact, showsContacts }: LineRules,
): PersonLine[] {
  // Clinics that send no links are not told who can be reached, so only "false" refuses.
  const stateOf = ({ isContactable }: ListedPerson | ListedContact) =>
    checksContact && isContactable === false ? 'unreachable' : 'open';
  return people.flatMap((person, row): PersonLine[] => [
    {
      id: `item-${row}`,
      checkboxId: `select-${checksContact ? '' : 'associated-'}recipient-${row}`,
      text: textOf(person),
      person,
      alternateIndex: -1,
      state: person.patientClick && stateOf(person) === 'open' ? 'heading' : stateOf(person),
      reason: 'LABELS.OUT_OF_REACH',
    },
    ...((showsContacts && person.alternateContacts) || []).map(
      (contact, alternateIndex): PersonLine => {
        const isContactable = contact.isContactable ?? isTrueValue(contact.password);
        return {
          id: `recipient-child-${alternateIndex}`,
          checkboxId: `select-recipient-alternate-${alternateIndex}`,
          text: contactLine(texts, contact),
          person,
          alternateIndex,
          state: stateOf({ isContactable }),
          reason: isBlank(contact.isContactable) ? 'LABELS.NEEDS_ACCOUNT' : 'LABELS.OUT_OF_REACH',
        };
      },
    ),
  ]);
}

export function withSite(text: string | undefined, site: string | undefined): string {
  return [text, site].filter(isPresent).join(' - ');
}

/** The filing center's wording, which gives the birth date of staff too. */
export function filingRecipientText(texts: Texts, person: ListedPerson): string {
  const { displayName, careGiver, patientIdentity } = person;
  const born = formatCalendarDay(person.dateOfBirth);
  const mrn = patientIdentity?.IdentityValue;
  return [
    careGiver?.displayName ? `${careGiver.displayName} (${displayName})` : displayName,
    born && `- ${born}`,
    mrn && `[${texts.translate('GENERAL.MRN')}: ${mrn}]`,
    enrolment(texts, !person.isVirtual),
  ]
    .filter(isPresent)
    .join(' ');
}

function contactLine(texts: Texts, contact: ListedContact): string {
  const patientDobFormatted = formatCalendarDay(contact.patientDob);
  const name = getAlternateContactDisplayName(texts, { ...contact, patientDobFormatted });
  const isEnrolled = isTrueValue(contact.password);
  return isEnrolled || isBlank(contact.tag_type_id)
    ? `${name} ${enrolment(texts, isEnrolled)}`
    : name;
}

function enrolment(texts: Texts, isEnrolled: boolean): string {
  return `(${texts.translate(isEnrolled ? 'GENERAL.ENROLLED' : 'GENERAL.VIRTUAL')})`;
}
