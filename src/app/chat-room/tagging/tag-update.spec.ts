/*
 * Runs changes built by toTagChange through applyTagUpdate and checks the row's tags and its tie
 * to a patient.
 */
import { toChatMessage } from '../chat-message';
import { TagChange, applyTagUpdate, toTagChange } from './tag-update';

const row = toChatMessage({ id: 5 });

/**
 * A patientId of '0' builds a choice without a patient: Number makes it 0, and toTagChange then
 * leaves patientTagInfo out.
 */
function adding(tagId: number, patientId: number | string, approvalRequired = false): TagChange {
  const choice = {
    selectedTags: [{ id: tagId, name: `Tag ${tagId}` }],
    selectedUser: { id: patientId, displayName: '', admissionId: '', formattedDisplayname: '' },
    patientDetails: Number(patientId) ? { userId: patientId, displayname: 'Maria' } : {},
  };
  return toTagChange(choice, [row.id], approvalRequired);
}

/**
 * The id is a string here while the tags carry numbers, so these cases also cover the numeric
 * comparison.
 */
const removing = (removedTagId: string): TagChange => ({
  autoApprove: false,
  tagNames: [],
  messageIds: [row.id],
  removedTagId,
});

// The same change is applied twice and must leave one tag; as it needs approval, tagSign stays
// 'false'.
it('adds a tag once, however often the news of it comes', () => {
  const change = adding(1, 61, true);
  expect([change, change].reduce(applyTagUpdate, row)).toMatchObject({
    tag: 'true',
    tagSign: 'false',
    tagedItems: [{ id: 1 }],
    pdisplayname: 'Maria',
    patientTagInfo: { patientId: 61 },
  });
});

// The changes are applied in order. In the last case tag 2 has no patient, so removing tag 1
// clears 61 from the row.
it.each<[string, TagChange[], number | string]>([
  ['a tag without a patient comes', [adding(1, 61), adding(2, '0')], 61],
  ['one of two tags with the patient goes', [adding(1, 61), adding(2, 61), removing('1')], 61],
  ['the last tag with the patient goes', [adding(1, 61), adding(2, '0'), removing('1')], ''],
])("knows the row's patient when %s", (_what, changes, patient) => {
  const changed = changes.reduce(applyTagUpdate, row);
  expect([changed.patient, changed.patientTagInfo?.patientId ?? '']).toEqual([patient, patient]);
});
