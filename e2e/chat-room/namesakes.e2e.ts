/*
 * Puts two patients with the same long name into the world and checks, on a narrow screen, that
 * the chat of one shows the birth date beside the name, in the heading and above the message.
 */
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { addPatient } from '../../local-platform/world/builders';
import { expect, test } from '../support/test';
import { enterRoom, rowWith } from './room-page';

test.use({ viewport: { width: 390, height: 844 } });

test("a phone shows the birth date that tells a chat's patient from a namesake", async ({
  page,
  platform,
}) => {
  const name = { firstName: 'Christopher', lastName: 'Montgomery-Whitaker' };
  const patient = addPatient(platform.world, { ...name, dateOfBirth: '04/12/1958' });
  addPatient(platform.world, { ...name, dateOfBirth: '10/03/1981' });
  const said = { fromId: patient.id, text: 'My pump beeps' };
  await enterRoom(
    page,
    platform,
    'nurse',
    addRoom(platform.world, { createdBy: patient.id }, [said]),
  );

  for (const shown of [page.locator('h1:visible'), rowWith(page, said.text).locator('.name')]) {
    await expect(shown).toContainText('Christopher Montgomery-Whitaker (04/12/1958)');
    // Text that is clipped still counts as contained, so the box is measured too: content larger
    // than the box means that part of the date may be hidden.
    const isCutOff = await shown.evaluate(
      (box) => box.scrollWidth > box.clientWidth || box.scrollHeight > box.clientHeight,
    );
    expect(isCutOff).toBe(false);
  }
});
