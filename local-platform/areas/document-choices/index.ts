import type { Area } from '../../area';
import { fileListings } from './file-listings';
import { signerSearch } from './signer-search';

/** What the sender of a document chooses from: people, and files that the clinic has already. */
export const documentChoices: Area = { graphql: [signerSearch, ...fileListings] };
