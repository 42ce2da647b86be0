import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { added } from '../../world/builders';
import { nowInSeconds } from '../../world/clock';
import { isInPatientGroup } from '../../world/patient-access';
import { pdfFile } from '../../world/pdf';
import { demoAccounts, type Person } from '../../world/people';
import type { World } from '../../world/world';

/**
 * A file of the filing center. Folders are only names here, never paths on disk. Clinics with
 * document management see the incoming files as their document folder, by id and type.
 */
export interface FolderFile {
  id: number;
  direction: typeof AppConstants.incoming | typeof AppConstants.outgoing;
  folder: string;
  name: string;
  /** Of `world.files`. */
  storedName: string;
  /** Of `world.requestTypes`. */
  typeId: number;
  /** 0 for a file of the whole clinic. */
  siteId: number;
  /** Seconds since the epoch. */
  addedOn: number;
  /** What came with an outgoing file for the system that fetches it. */
  exchangeData?: string;
}

/** Where a site takes documents of a type from, and where it files the finished ones. */
export interface FolderMapping {
  typeId: number;
  siteId: number;
  folder: string;
  fromFilingCenter: string;
}

declare module '../../world/world' {
  interface World {
    folderFiles: FolderFile[];
    folderMappings: FolderMapping[];
  }
}

/** By default an incoming PDF of the first request type. */
export function addFolderFile(world: World, fields: Partial<FolderFile> = {}): FolderFile {
  const [type] = world.requestTypes;
  const { name = 'Scan.pdf' } = fields;
  const {
    storedName = world.files.put({ ...pdfFile(name), ownerId: demoAccounts.scheduler }).name,
  } = fields;
  return added(world.folderFiles, {
    id: world.nextId(),
    direction: AppConstants.incoming,
    folder: type.toFilingCenter,
    name,
    storedName,
    typeId: type.id,
    siteId: 0,
    addedOn: nowInSeconds(),
    ...fields,
  });
}

/** What listings give as a file's `folder`, and an upload names it by. */
export function pathOf({ folder, name }: FolderFile): string {
  return `${folder}/${name}`;
}

/** The files that a user may list and send: those of their sites and of the whole clinic. */
export function incomingFilesOf(world: World, user: Person): FolderFile[] {
  if (isInPatientGroup(user)) return [];
  return world.folderFiles.filter(
    ({ direction, siteId }) =>
      direction === AppConstants.incoming && (!siteId || user.siteIds.includes(siteId)),
  );
}
