/*
 * Lists the clinic's incoming files through two GraphQL endpoints, each with its own row shape.
 * Both ways begin in `filesNamed`, which takes the files that the user gets, filters them by name
 * and sorts them. The filing center queries then narrow by folder, while `documents` narrows by
 * tag and site and cuts out one page. `fileRow` joins a listed file with its stored content for
 * both, and `documentFolder` renames the result to suit its schema.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type { GraphqlPart } from '../../server/graphql';
import { idsIn } from '../../server/incoming';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { incomingFilesOf, pathOf, type FolderFile } from '../documents/folders';

interface FolderQuery {
  type?: string;
  folder?: string;
  guid?: string;
  searchKey?: string;
}

interface DocumentsQuery {
  limit?: number;
  page?: number;
  searchText?: string;
  siteIds?: string;
  tagId?: string;
}

/**
 * The search ignores case and outer blanks, and an empty text matches every name. Files of the
 * same time are ordered by the higher id, which keeps their order fixed from one page to the next.
 */
function filesNamed(world: World, user: Person, text = ''): FolderFile[] {
  return incomingFilesOf(world, user)
    .filter(({ name }) => name.toLowerCase().includes(text.trim().toLowerCase()))
    .sort((a, b) => b.addedOn - a.addedOn || b.id - a.id);
}

function fileRow(world: World, file: FolderFile) {
  // Size and type come from the stored content. If nothing is stored under the name, the row still
  // appears, with both undefined.
  const stored = world.files.get(file.storedName);
  const { name, addedOn } = file;
  const size = stored?.content.length;
  return { name, folder: pathOf(file), size, type: stored?.contentType, addedOn };
}

function folderContent(world: World, user: Person, { type, folder, searchKey }: FolderQuery) {
  // Any other type, or none, gives an empty list and no error.
  if (type?.toUpperCase() !== AppConstants.incoming.toUpperCase()) return [];
  return filesNamed(world, user, searchKey)
    .filter((file) => file.folder === folder)
    .map((file) => fileRow(world, file));
}

function documentFolder(world: World, user: Person, query: DocumentsQuery) {
  const { limit = AppConstants.messageListLoadLimit, page = 1 } = query;
  const sites = idsIn(query.siteIds ?? '');
  // An unknown or missing tag leaves this undefined, and the filter below then keeps just the
  // files that have no type.
  const type = world.requestTypes.find(({ tagGuid }) => tagGuid === query.tagId);
  // A file without a site passes every site filter, and no sites in the query means no filter.
  // Pages count from 1: with a limit of 20, page 2 is slice(20, 40). The cut comes last, or pages
  // would lose rows to the filters.
  return filesNamed(world, user, query.searchText)
    .filter(({ typeId }) => typeId === type?.id)
    .filter(({ siteId }) => !siteId || !sites.length || sites.includes(siteId))
    .slice((page - 1) * limit, page * limit)
    .map((file) => {
      const { name, size, type: fileType, addedOn } = fileRow(world, file);
      return { id: file.id, documentName: name, fileSize: size, fileType, createdOn: addedOn };
    });
}

export const fileListings: GraphqlPart[] = [
  {
    endpoint: 'middlewareSync',
    schema: `
      type FilingCenterFile { name: String, folder: String, size: Int, type: String, addedOn: Float }
      extend type Query {
        getTenantFilingCenterContent(
          sessionId: String!
          type: String
          folder: String
          searchKey: String
        ): [FilingCenterFile]
        getSiteTenantFilingCenterContent(
          sessionId: String!
          type: String
          folder: String
          guid: String
          searchKey: String
          fromCrud: Boolean
        ): [FilingCenterFile]
      }
    `,
    answers: {
      getTenantFilingCenterContent: (query: FolderQuery, { user }, { world }) =>
        folderContent(world, user, query),
      // The guid has to be the `registrationId` of a site to which the user belongs. An unknown
      // site and somebody else's site look the same to the client: an empty list.
      getSiteTenantFilingCenterContent: (query: FolderQuery, { user }, { world }) => {
        const site = world.sites.find(({ registrationId }) => registrationId === query.guid);
        return site && user.siteIds.includes(site.id) ? folderContent(world, user, query) : [];
      },
    },
  },
  {
    endpoint: 'middleware',
    schema: `
      type FolderDocument {
        id: Int
        documentName: String
        fileSize: String
        fileType: String
        createdOn: Float
      }
      type FolderDocuments { data: [FolderDocument] }
      extend type Query {
        documents(
          sessionId: String!
          limit: Int
          page: Int
          searchText: String
          siteIds: String
          tagId: String
        ): FolderDocuments
      }
    `,
    answers: {
      documents: (query: DocumentsQuery, { user }, { world }) => ({
        data: documentFolder(world, user, query),
      }),
    },
  },
];
