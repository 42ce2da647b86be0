import { demoBanners } from './banners';
import { demoClinic, linkedBranches, partnerOrganisations, sites } from './clinic';
import { demoPeople } from './demo-people';
import { FileStore } from './file-store';
import { IdentityGrants } from './identity-grants';
import { LinkTokens } from './link-tokens';
import { Links } from './links';
import { Mailbox } from './mailbox';
import { demoIdentityProviders, demoPartnerSystem } from './outside';
import { hasAccount, type Person, type PersonWithAccount } from './people';
import { demoTags } from './tags';

/** Nobody remembers the letter case. An empty one is nobody's. */
function isSameName(own: string | undefined, asked: unknown): boolean {
  return !!own && own.toLowerCase() === String(asked).trim().toLowerCase();
}

const secondsAYear = 365 * 24 * 60 * 60;

/** A phone as it last registered for notifications. */
export interface Device {
  userId: number;
  /** What the phone's own push service calls it. */
  token: string;
}

/**
 * Everything that the servers know, in memory, as they keep it: each area turns it into its own
 * answers. Each platform has a world of its own, so tests may change theirs freely; what clients
 * send changes it too, until the platform stops.
 *
 * This class holds what areas share. An area declares fields of its own in its folder and fills
 * them in its `seed`.
 */
export class World {
  readonly tenant = structuredClone(demoClinic);
  sites = structuredClone(sites);
  linkedBranches = structuredClone(linkedBranches);
  partners = structuredClone(partnerOrganisations);
  people = structuredClone(demoPeople());
  tags = structuredClone(demoTags);
  banners = demoBanners();
  identityProviders = structuredClone(demoIdentityProviders);
  partnerSystem = structuredClone(demoPartnerSystem);
  /** Whom other systems have signed in, by the authorization code. Each works once. */
  readonly authCodes = new Map<string, { personId: number; redirectUri: string }>();
  /** What the clinic's identity service has given out. */
  readonly identity = new IdentityGrants();
  readonly mailbox = new Mailbox(({ id: userId }) => {
    const id = this.linkTokens.sign({ flow: 'unsubscribe', userId, itemId: 0 }, secondsAYear);
    return this.links.to('app', 'unsubscribe', { id });
  });
  readonly links = new Links();
  readonly linkTokens = new LinkTokens();
  readonly files = new FileStore();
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

  /** Households share an address, so there may be several. */
  peopleAt(address: unknown): Person[] {
    return this.people.filter(({ username, email }) =>
      [username, email].some((own) => isSameName(own, address)),
    );
  }

  /** Who signs in with this name, here or at a linked branch. Nobody else may have it. */
  ownerOf(username: unknown): PersonWithAccount | undefined {
    return this.people.filter(hasAccount).find((one) => isSameName(one.username, username));
  }

  /** For signing in and recovery, which know only the accounts of this clinic. */
  findAccount(username: unknown): PersonWithAccount | undefined {
    const owner = this.ownerOf(username);
    return owner?.branchId ? undefined : owner;
  }

  private readonly places = new Map<number, number>();

  person(id: number): Person {
    const place = this.places.get(id) ?? -1;
    if (this.people[place]?.id === id) return this.people[place];
    const found = this.people.findIndex((one) => one.id === id);
    if (found < 0) {
      throw new Error(`Nobody in this world has the id ${id}`);
    }
    this.places.set(id, found);
    return this.people[found];
  }
}
