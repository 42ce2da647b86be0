import { demoBanners } from './banners';
import { demoClinic, partnerOrganisations, sites } from './clinic';
import { demoFormTypes, demoIdentityProviders, demoPartnerSystem } from './outside';
import { IdentityGrants } from './identity-grants';
import { demoForms, demoSignatureRequests } from './paperwork';
import { demoPeople } from './people';
import type {
  Banner,
  Device,
  FormEntry,
  FormType,
  IdentityProvider,
  Letter,
  PartnerOrganisation,
  PartnerSystem,
  Person,
  SignatureRequest,
  Site,
  Tag,
  Tenant,
  Thread,
} from './records';
import { demoTags } from './tags';
import { demoThreads } from './threads';

/**
 * Everything that the servers know, in memory. Each platform has a world of its own, so tests may
 * change theirs freely; what clients send changes it too, until the platform stops.
 */
export class World {
  readonly tenant: Tenant = structuredClone(demoClinic);
  sites: Site[] = structuredClone(sites);
  partners: PartnerOrganisation[] = structuredClone(partnerOrganisations);
  people: Person[] = structuredClone(demoPeople);
  threads: Thread[] = demoThreads();
  tags: Tag[] = structuredClone(demoTags);
  forms: FormEntry[] = demoForms();
  signatureRequests: SignatureRequest[] = demoSignatureRequests();
  banners: Banner[] = demoBanners();
  identityProviders: IdentityProvider[] = structuredClone(demoIdentityProviders);
  partnerSystem: PartnerSystem = structuredClone(demoPartnerSystem);
  formTypes: FormType[] = structuredClone(demoFormTypes);
  /** Whom other systems have vouched for, by the code that they sent along. Each works once. */
  readonly vouchers = new Map<string, { personId: number; returnAddress: string }>();
  /** What the clinic's identity service has given out. */
  readonly identity = new IdentityGrants();
  /** E-mails and text messages that went out, with the codes that people were sent. */
  letters: Letter[] = [];
  /** One-time codes that were sent and not used yet, by the id of their sending. */
  readonly codes = new Map<string, { personId: number; code: string; validUntil: number }>();
  /** Phones that can be notified, by their own ids. */
  readonly devices = new Map<string, Device>();
  /** The activity log, each entry with the fields that the client sent. */
  activities: Record<string, string>[] = [];
  /** The newest version in the phones' stores; empty when none was announced. */
  newestAppVersion = '';

  private lastId = 90_000;

  /** A fresh id for anything that clients add. */
  nextId(): number {
    return ++this.lastId;
  }

  /** Sign-in names are e-mail addresses, whose letter case people do not remember. */
  findPerson(username: unknown): Person | undefined {
    const wanted = String(username).trim().toLowerCase();
    return this.people.find((person) => person.username.toLowerCase() === wanted);
  }

  person(id: number): Person {
    const person = this.people.find((one) => one.id === id);
    if (!person) {
      throw new Error(`Nobody in this world has the id ${id}`);
    }
    return person;
  }
}
