/*
 * Builds sample rows of documents, materials and deliveries. Each list writes down what differs
 * between its rows, and `map` adds the rest. Documents and deliveries count their times back from
 * `now` in seconds, while materials carry written dates.
 */
import { RowActionButtons } from '../../../src/app/shared-ui/row-actions/row-action-buttons';

const now = Math.floor(Date.now() / 1000);
const day = 86_400;

/**
 * `text` and `signer` are taken out of the row and do not reach the result under those names.
 * `text` fills both labels, and `signer` becomes `signatureByUsers`, with user 61 where none is
 * given. Row 3 was created three days ago.
 */
export const documents = [
  { id: 1, isRead: false, signatureStatus: 'PENDING' },
  { id: 2, isRead: true, signatureStatus: 'SIGNED', text: 'Plan of treatment' },
  {
    id: 3,
    isRead: true,
    signatureStatus: 'PENDING',
    text: 'Acknowledgement of the notice of privacy practices and patient rights, second edition',
    signer: { userId: 34, displayName: 'Ann Lee' },
  },
].map(({ text = 'Consent to home infusion', signer, ...own }) => ({
  displayText: { text },
  displayLabel: text,
  siteName: 'Northgate Infusion Center',
  type: { name: 'Consent', allowRecipientRoles: true },
  signatureByUsers: signer ?? { userId: 61, displayName: 'Maria Santos' },
  owner: 'Ruth Varga',
  document: { associatePatient: 'Maria Santos', associatePatientDetails: { id: 61 } },
  admissionName: 'Home infusion 2026',
  createdOn: now - day * own.id,
  signedOn: now - 120,
  swipeButtons: [
    { ...RowActionButtons.resend },
    { ...RowActionButtons.cancel, permission: 'notHeld' },
    { ...RowActionButtons.archive },
  ],
  ...own,
}));

/**
 * The second row has no `updatedOn`, so a list meets both cases.
 */
export const materials = [
  {
    id: 1,
    materialName: 'Caring for your catheter',
    description: 'How to keep the site clean and dry, and when to call us.',
    fromName: 'Ann Lee',
    updatedOn: '2026-11-02',
    createdOn: '2026-04-30',
  },
  {
    id: 2,
    materialName: 'Travelling with an infusion pump',
    description: 'What to pack, and the letter for airport security.',
    fromName: 'Ruth Varga',
    createdOn: '2026-06-18',
  },
].map((row) => ({ ...row, displayLabel: row.materialName }));

/**
 * The index gives ids 1 to 3 and tickets LF-20440 to LF-20442, dated now, one day ago and two days
 * ago.
 */
export const deliveries = ['On its way', 'Delivered', 'Waiting for pickup'].map(
  (courierStatus, index) => ({
    id: index + 1,
    courierTicketNumber: `LF-20${440 + index}`,
    courierStatus,
    courierDateTime: now - day * index,
    firstname: 'Maria',
    mrn: '4410-22',
    branch: 'Northgate',
  }),
);
