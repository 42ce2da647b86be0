/*
 * Runs the admission search of a started platform for one patient of two sites who has three
 * admissions. Each row of the table gives an account, extra body fields, the ids expected in order
 * and the expected total. The platform is started once for all cases, which only read from it.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import type { AccountName } from '../../platform';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { addPatient } from '../../world/builders';
import { addAdmission } from './admission-records';

describe('the search of admissions', () => {
  let platform: RunningPlatform;
  let patientId: number;

  beforeAll(async () => {
    platform = await startPlatform();
    const { world } = platform;
    const patient = addPatient(world, { siteIds: [7, 9] });
    patientId = patient.id;
    // The dates test the bounds of the range that one case asks for: may and june lie exactly on
    // them, april one day before.
    addAdmission(world, patient, { id: 'may', siteId: 9, startDate: '2024-05-01' });
    addAdmission(world, patient, { id: 'june', siteId: 7, startDate: '2024-06-30' });
    addAdmission(world, patient, {
      id: 'april',
      startDate: '2024-04-30',
      lineOfService: 'Nursing',
    });
  });

  afterAll(() => platform.close());

  // The partner works at Harbour Street (7) only.
  it.each<[AccountName, object, string[], number]>([
    ['nurse', {}, ['june', 'may', 'april'], 3],
    ['partner', {}, ['june', 'april'], 2],
    ['partner', { siteIds: ['9'] }, [], 0],
    ['nurse', { siteIds: ['9'] }, ['may'], 1],
    ['nurse', { searchKey: '%NURS%' }, ['april'], 1],
    ['nurse', { startDate: '2024-05-01', endDate: '2024-06-30' }, ['june', 'may'], 2],
    ['nurse', { rowsPerPage: 2, currentPage: 1 }, ['april'], 3],
  ])('gives the %s for %j: %j of %i', async (who, fields, ids, totalElements) => {
    const answer = await callServer(platform, 'core', `/${ApiEndpoints.getAdmissionSearchList}`, {
      method: 'POST',
      headers: { 'Authentication-Token': platform.openSession(who).token },
      body: JSON.stringify({
        patientIds: [patientId],
        sortBy: 'startDate',
        sortDirection: 'DESC',
        ...fields,
      }),
    });
    // The total counts the matches before paging: with two rows to a page, page 1 begins at the
    // third row and holds april alone, yet the total stays 3.
    expect(await answer.json()).toMatchObject({
      content: ids.map((admissionId) => ({ admissionId })),
      page: { totalElements },
    });
  });
});
