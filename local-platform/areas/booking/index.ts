/*
 * Connects the booking endpoints to the functions that answer them and gives the world its empty
 * booking state. A visitor asks for a code, verifies it to get a token, and then sends that token
 * with each call about slots. The handlers pick the fields out of the query or body and leave the
 * decisions to the functions they call.
 */
import { readFile } from 'node:fs/promises';
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import type { Area } from '../../area';
import { fileAnswer } from '../../server/file-answer';
import { fieldsOf } from '../../server/incoming';
import type { Call, Route } from '../../server/route';
import type { World } from '../../world/world';
import { createVisit, getSlots, requireZone, withFreeSlot } from './slots';
import { createOtp, requireRegId, resendOtp, verifyOtp, visitorOf } from './visitors';

// Both as the app's local environment has them.
const regId = 'larkfield0booking000000000000001';
const termsPath = '/a/918/documents/agreement.pdf';

/**
 * Makes a route that needs no session, as visitors have no account. For calls about slots, admit
 * checks the booking token instead.
 */
function open(
  method: Route['method'],
  endpoint: string,
  answer: (call: Call, world: World) => unknown,
): Route {
  return { method, endpoint, open: true, answer: (call, { world }) => answer(call, world) };
}

/** Whose booking a call about slots belongs to. */
function admit(world: World, { headers }: Call, setUp: unknown, zone: unknown) {
  // The token comes first, so a caller without a valid one gets 401 whatever else is wrong.
  const visitor = visitorOf(world, headers);
  requireRegId(world, setUp);
  requireZone(world, zone);
  return visitor;
}

export const booking: Area = {
  seed: (world) => {
    world.booking = {
      regId,
      timeZone: '-300.1',
      requests: new Map(),
      visitors: [],
      tokens: new Map(),
    };
  },
  routes: [
    open('POST', ApiEndpoints.otpSendUrl, ({ body }, world) => createOtp(world, fieldsOf(body))),
    open('PUT', ApiEndpoints.resendOTPUrl, ({ query }, world) => resendOtp(world, query['uuid'])),
    open('POST', ApiEndpoints.verifyOTPUrl, ({ query, body }, world) => {
      requireRegId(world, query['regId']);
      return verifyOtp(world, fieldsOf(body));
    }),
    open('GET', ApiEndpoints.getSlotsUrl, (call, world) => {
      // In this call the parameter named uuid holds the clinic's regId, not the id of a code
      // request.
      const visitor = admit(world, call, call.query['uuid'], call.query['timeZone']);
      return getSlots(world, visitor, call.query['date']);
    }),
    open('GET', ApiEndpoints.slotAvailabilityUrl, (call, world) => {
      // Passes no `take` to withFreeSlot, so the slot is checked and nothing is booked.
      const { query } = call;
      const visitor = admit(world, call, query['regId'], query['timeZone']);
      return withFreeSlot(world, visitor, [query['startIntervalTime'], query['endIntervalTime']]);
    }),
    open('POST', ApiEndpoints.createVisitUrl, (call, world) => {
      const fields = fieldsOf(call.body);
      const visitor = admit(world, call, fields['regId'], fields['locationTimezone']);
      return createVisit(world, visitor, fields);
    }),
    {
      ...open('GET', termsPath, async () =>
        fileAnswer({
          fileName: 'agreement.pdf',
          contentType: 'application/pdf',
          content: await readFile('src/assets/appointment-booking/agreement.pdf'),
        }),
      ),
      server: 'files',
    },
  ],
};
