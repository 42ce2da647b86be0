/*
 * Takes files off a visit and adds uploaded ones in a single request. The checks of rights, type
 * and size all come before the first file is stored, so a refused request changes neither the
 * visit nor the store. The change is then noted in the visit's history.
 */
import { extname } from 'node:path';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { fieldsOf } from '../../server/incoming';
import type { SignedInCall } from '../../server/route';
import type { World } from '../../world/world';
import { storedName } from '../visits/files';
import { refuse, requireVisit } from '../visits/visits';
import { noteChange } from './history';
import { requireAllFields } from './refusals';

const formats: readonly string[] = AppConstants.visitScheduleAllowedFileFormats;

/** Removed files stay in the store: a detached occurrence or a later series may share them. */
export function changeAttachments({ body, files, user }: SignedInCall, world: World) {
  const { visit: key, removeattachment = '' } = fieldsOf(body);
  const visit = requireVisit(world, key, user);
  requireAllFields(user, visit);
  if (files.some(({ name }) => !formats.includes(extname(name).slice(1).toLowerCase()))) {
    refuse('A visit does not take files of this type.');
  }
  const removed = String(removeattachment).split(',').map(storedName);
  const kept = visit.files.filter((name) => !removed.includes(name));
  const contents = [
    ...kept.flatMap((name) => world.files.get(name)?.content ?? []),
    ...files.map(({ bytes }) => bytes),
  ];
  // Kept and new files count together, and a total equal to the limit is already too large. A
  // request that only removes files is never refused for its size.
  const size = contents.reduce((sum, { length }) => sum + length, 0);
  if (files.length && size >= AppConstants.maxFileSizeByte) refuse('The files are too large.');

  const added = files.map(({ name: fileName, type: contentType, bytes: content }) =>
    world.files.put({ fileName, contentType, content, ownerId: user.id }),
  );
  // A shallow copy is enough for the comparison, because `files` is replaced below and not changed
  // in place.
  const before = { ...visit };
  visit.files = [...kept, ...added.map(({ name }) => name)];
  noteChange(world, user, before, visit);
  return {};
}
