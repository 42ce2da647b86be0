/*
 * Lists the leaflets shared with the signed-in user and renders any one of them as a PDF. The seed
 * creates a separate `Material` for each leaflet and recipient; `list` hands out its random id,
 * and `pdf` finds the material again by that id alone, since its route is open and has no user to
 * check. The PDF is made afresh on each request from the material's name and description and the
 * texts all leaflets share.
 */
import { randomUUID } from 'node:crypto';
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ServerPaths } from '../../../src/app/core/constants/server-paths';
import type { Area } from '../../area';
import type { Platform } from '../../platform';
import { fileAnswer } from '../../server/file-answer';
import { Refusal, type Call, type SignedInCall } from '../../server/route';
import { instantText } from '../../world/clock';
import { workdaysAgo } from '../../world/demo-time';
import { textPdf } from '../../world/pdf';
import { demoAccounts } from '../../world/people';
import { displayName } from '../../world/user-record';

/** A leaflet that was shared with one person. */
interface Material {
  /** Random: a phone opens the PDF in its browser, without a token. */
  id: string;
  /**
   * The leaflet's place in `leaflets`, counted from 1. Two people who got the same leaflet share
   * this number, while `id` differs for each.
   */
  materialId: number;
  name: string;
  description: string;
  fromId: number;
  toId: number;
  sharedAt: number;
}

declare module '../../world/world' {
  interface World {
    /** Newest first. */
    materials: Material[];
  }
}

/**
 * The patient has all 23 leaflets, which at 20 a page makes one full page and a second one of 3.
 */
const pageSize = AppConstants.defaultLimit + 10;

/**
 * The order matters: a leaflet's position sets its `materialId` and its age, and people who get
 * only five receive the first five.
 */
const leaflets = [
  ['Caring for your PICC line', 'Keep the dressing clean, dry and closed.'],
  ['Flushing your line', 'Saline before and after each dose.'],
  ['When your pump beeps', 'The usual alarms, and what to check first.'],
  ['Washing your hands', 'Twenty seconds, before you touch any supplies.'],
  ['Signs of infection', 'Call us about fever, redness or swelling.'],
  ['Storing your medication', 'What belongs in the refrigerator.'],
  ['Showering with a catheter', 'How to cover your arm.'],
  ['Disposing of needles', 'Using and returning the sharps container.'],
  ['Changing the pump batteries', 'Step by step, without losing a dose.'],
  ['If you miss a dose', 'Never take two at once: call the pharmacy.'],
  ['Traveling with your therapy', 'Packing, cooling and airport security.'],
  ['During a power outage', 'Keeping the pump running and medication cold.'],
  ['Setting up a clean work area', 'A wiped table, good light and no pets.'],
  ['Reading your medication label', 'Name, dose, rate and expiry date.'],
  ['Air in the tubing', 'Priming the set before you connect.'],
  ['Side effects of antibiotics', 'What is common, and what is urgent.'],
  ['Your weekly lab work', 'Why we draw blood, and when.'],
  ['Checking a delivery', 'Compare the box with its packing list.'],
  ['Staying active', 'Safe ways to move with a line in your arm.'],
  ['Eating and drinking well', 'Fluids and protein help you heal.'],
  ['Preventing falls', 'Keeping tubing and poles out of your way.'],
  ['Reaching us after hours', 'A nurse is on call every night.'],
  ['Your rights as a patient', 'What you may expect of us.'],
];

/** Every leaflet ends with these. */
const reasonsToCall = [
  'You have a fever of 100.4 °F or more, or chills.',
  'The skin around your line is red, swollen, painful or wet.',
  'Your line is hard to flush, leaks, or has slipped out.',
  'The pump keeps alarming, or you have missed a dose.',
];

function list({ user, query }: SignedInCall, { world }: Platform) {
  const keyword = (query['searchKeyword'] ?? '').trim().toLowerCase();
  // Pages count from 0, and a missing or unreadable `pageCount` means the first one.
  const start = (Number(query['pageCount']) || 0) * pageSize;
  // Both filters come before the slice, so pages are counted over the user's own matches. Nothing
  // is sorted here: the order is that of `world.materials`, so a material added later has to go in
  // front to be shown first.
  return world.materials
    .filter(({ toId }) => toId === user.id)
    .filter(({ name, description }) => `${name} ${description}`.toLowerCase().includes(keyword))
    .slice(start, start + pageSize)
    .map(({ id, materialId, name, description, fromId, sharedAt }) => ({
      id,
      materialId,
      materialName: name,
      description,
      fromName: displayName(world.person(fromId)),
      createdOn: instantText(sharedAt),
      tenantId: world.tenant.id,
    }));
}

function pdf({ params }: Call, { world }: Platform) {
  const material = world.materials.find(({ id }) => id === params['id']);
  if (!material) throw new Refusal(404, 'There is no such material.');
  // `top` places each line down the page. The four reasons land at 228, 250, 272 and 294, which
  // leaves room before the closing line at 332; a fifth would land at 316 and crowd it, and a
  // sixth at 338 would fall below it.
  const lines = [
    { text: world.tenant.name, top: 72 },
    { text: material.name, top: 112, size: 24 },
    { text: material.description, top: 144, size: 14 },
    { text: 'Call us, day or night, at (212) 555-0100 when', top: 200, size: 14 },
    ...reasonsToCall.map((text, line) => ({ text: `·  ${text}`, top: 228 + line * 22 })),
    { text: 'If you have chest pain or trouble breathing, call 911.', top: 332, size: 14 },
  ];
  const fileName = `${material.name}.pdf`;
  return fileAnswer({ fileName, contentType: 'application/pdf', content: textPdf([lines]) });
}

export const education: Area = {
  seed(world) {
    const { patient, caregiver, father, nurse, scheduler, partner } = demoAccounts;
    // Ages grow with the index, 0.5, 1.1, 1.7 workdays and so on, so each share comes out newest
    // first.
    const share = (toId: number, fromId: number, count: number) =>
      leaflets.slice(0, count).map(([name, description], index) => ({
        id: randomUUID(),
        materialId: index + 1,
        name,
        description,
        fromId,
        toId,
        sharedAt: workdaysAgo(0.5 + index * 0.6),
      }));
    // The shares are simply joined, so the newest-first order holds within one recipient but not
    // across the whole array. That is enough for `list`, which keeps a single recipient before it
    // cuts a page. The nurse sends the other shares, so hers come from the scheduler.
    world.materials = [
      ...share(patient, nurse, leaflets.length),
      ...[caregiver, father, scheduler, partner].flatMap((toId) => share(toId, nurse, 5)),
      ...share(nurse, scheduler, 5),
    ];
  },
  routes: [
    { method: 'GET', endpoint: ApiEndpoints.getEduMaterials, answer: list },
    {
      method: 'GET',
      prefix: ServerPaths.writableFilePath,
      endpoint: 'education-materials/{tenantId}/{id}-education-material.pdf',
      open: true,
      answer: pdf,
    },
  ],
};
