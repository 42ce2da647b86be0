/** By these one could pass for somebody elsewhere, or get hold of their relatives. */
const privateFact = /dob$|^zip$|mrn$|IdentityValue$|mobile$|phoneNumber$|^alternateContacts$/i;

/** A reply for somebody who has shown nothing but a link. */
export function withoutPrivateFacts<T>(reply: T): T {
  return JSON.parse(
    JSON.stringify(reply, (name, value) => (privateFact.test(name) ? undefined : value)),
  );
}
