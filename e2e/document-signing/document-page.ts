/*
 * Helpers for tests of signing and designing a document. One part builds a request straight in the
 * platform's world, so that a test need not upload a file; another opens it for an account, either
 * to sign or in the design view. The last part performs the taps of signing and finishing. The
 * openers and those taps wait for a visible result before they return, so a test can go on at
 * once.
 */
import { expect, type Locator, type Page } from '@playwright/test';
import { requestRecord } from '../../local-platform/areas/documents/request-record';
import { savedField } from '../../local-platform/areas/documents/request-types';
import {
  addSignatureRequest,
  typeOf,
  type PlacedField,
  type SignatureRequest,
} from '../../local-platform/areas/documents/requests';
import type { AccountName } from '../../local-platform/platform';
import type { RunningPlatform } from '../../local-platform/start';
import { switchOff } from '../../local-platform/world/settings';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { button } from '../support/controls';
import { openSignedIn } from '../support/session';
import { drawSignature } from '../support/signature';

export const boxes = (page: Page) => page.locator('app-field-box:visible');
export const pageImage = (page: Page, number = 1) =>
  page.getByAltText(`Page ${number} of the document`);
export const signingPath = ({ id }: SignatureRequest) => `/document-center/view-document/${id}/0`;

/** For `beforeEach`: the demo clinic would offer to save each signature that is drawn. */
export function withoutSavedSignatures({ platform }: { platform: RunningPlatform }): void {
  // Acts on the world and so has to run before the page is opened.
  switchOff(platform.world, ConfigKeys.enableSaveSignatureToProfile);
}

/** A sent request whose fields stand below each other. */
export function requestWith(
  { world }: RunningPlatform,
  request: Partial<SignatureRequest>,
  fields: (Partial<PlacedField> & Pick<PlacedField, 'fieldForUser'>)[],
): SignatureRequest {
  // Fields start at 300 and follow at steps of 200: 300, 500, 700. What the caller gives for a
  // field is spread last and wins over these defaults.
  return addSignatureRequest(world, {
    ...request,
    fields: fields.map((field, row) => ({
      ...savedField({ id: world.nextId(), verticalSpaceTop: 300 + row * 200 }),
      ...field,
    })),
  });
}

export async function openRequest(
  page: Page,
  platform: RunningPlatform,
  account: AccountName,
  request: SignatureRequest,
): Promise<void> {
  // The signed-in page may be there before the document is, so the picture of its first page is
  // awaited as well.
  await openSignedIn(page, platform, account, signingPath(request));
  await expect(pageImage(page)).toBeVisible();
}

/** Goes to the design view as an upload does, for a new draft of the nurse. */
export async function startDesign(
  page: Page,
  platform: RunningPlatform,
  fields: Partial<SignatureRequest>,
): Promise<SignatureRequest> {
  const { world } = platform;
  // The status comes last, so the request is a draft even if the caller passes another one.
  const request = addSignatureRequest(world, { ...fields, status: 'DRAFT' });
  const type = typeOf(world, request);
  const document = requestRecord(world, request, platform.account('nurse'));
  const { signatureByUsers: recipient, associateSignatureByUsers: associate } = document;
  // What the design view reads from the navigation state. Both people get an id copied from their
  // userId, since the record names it differently.
  const folder = {
    document,
    selectedFileDetails: { documentDisplayText: request.name, isFileFromGallery: true },
    data: {
      allowPersonalSignature: type.allowPersonalSignature,
      recipient: { ...recipient, id: recipient.userId },
      associate: { ...associate, id: associate.userId },
    },
    docDeliveryDetails: { location: { width: 150, height: 30 } },
    vorabelInteractionChannnel: 'mobileapp',
  };
  await openSignedIn(page, platform, 'nurse', '/document-center');
  // Joining and the heading show that the app is running; its router must be listening before the
  // event below is sent.
  await platform.sockets.untilJoined(platform.account('nurse'));
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible();
  // Calling pushState alone notifies nobody, so the event is sent by hand to make the router move
  // to the new address. Loading that address with goto would start the app afresh without this
  // state.
  await page.evaluate(
    (state) => {
      history.pushState(state, '', '/document-center/view-document');
      dispatchEvent(new PopStateEvent('popstate', { state }));
    },
    { folder, selectDocument: type },
  );
  return request;
}

export async function openDesign(
  page: Page,
  platform: RunningPlatform,
  fields: Partial<SignatureRequest>,
): Promise<SignatureRequest> {
  // Returns before the view has drawn, hence the wait for the send button. Tests that expect
  // something else there can call startDesign directly.
  const request = await startDesign(page, platform, fields);
  await expect(page.locator('#send-document')).toBeVisible();
  return request;
}

/**
 * By default signs the first open spot, looked up at the moment of the call. The dialog must be
 * gone before the next tap, which it would otherwise cover.
 */
export async function sign(page: Page, spot: Locator = button(page, 'Sign here').first()) {
  await spot.click();
  await drawSignature(page);
  await page.locator('#accept').click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
}

/**
 * Finishing takes two taps, and the sheet has to close before the test goes on.
 */
export async function confirm(page: Page): Promise<void> {
  await button(page, 'Finish').click();
  await button(page, 'Confirm signature').click();
  await expect(page.locator('ion-action-sheet')).toHaveCount(0);
}
