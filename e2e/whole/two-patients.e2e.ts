/*
 * Follows a father who acts for his children through chats, forms, documents and visits, and
 * checks that what he does is kept for the right child. The steps go through browser pages, but
 * most outcomes are read from the platform's `world`, so the right name on the screen is not
 * enough. In the first test he is signed in beside a nurse; in the second he has no account and
 * comes in by mailed links. The texts he writes carry the child's first name, by which the records
 * are found again afterwards.
 */
import type { Page } from '@playwright/test';
import { mailFormLink } from '../../local-platform/areas/forms/announcements';
import { addForm } from '../../local-platform/areas/forms/entries';
import { postMessage } from '../../local-platform/areas/messaging/announcements';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { addVisit } from '../../local-platform/areas/visits/visits';
import type { RunningPlatform } from '../../local-platform/start';
import { linksIn } from '../../local-platform/world/mailbox';
import type { Person } from '../../local-platform/world/people';
import { switchOn } from '../../local-platform/world/settings';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { PatientStatus } from '../../src/app/core/constants/visit-schedule-constants';
import { passCheck } from '../appless/link-steps';
import { writeMessage } from '../chat-room/composer-box';
import { anotherPage, leaveRoom, rowWith } from '../chat-room/room-page';
import * as documents from '../document-signing/document-page';
import { fillWeeklyCheck, formFrame } from '../form-center/form-page';
import { chooserButton, formRows, searchRecipients, tapForm } from '../form-center/lists';
import { chooseRow } from '../message-center/new-chat-page';
import { entries, openCalendar, viewVisit } from '../schedule-center/calendar-page';
import { answerAlert, closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { giveBirthDate, openFromMenu } from './clinic-day-steps';

const nameOf = ({ firstName, lastName }: Person) => `${firstName} ${lastName}`;

/**
 * The children come in the order of `patientIds`, and the tests rely on that order when they match
 * visits by index. The new last name is written into the account object itself, so it has to be
 * set before anybody signs in.
 */
function familyOf(platform: RunningPlatform): { father: Person; children: Person[] } {
  // His name must not pass for a child's.
  const father = Object.assign(platform.account('father'), { lastName: 'Brandt' });
  return { father, children: father.patientIds!.map((id) => platform.world.person(id)) };
}

test('what a father of two reads, answers and signs for a child is kept for that child', async ({
  page: nurse,
  platform,
  browser,
}) => {
  test.slow();
  documents.withoutSavedSignatures({ platform });
  const { world } = platform;
  const { father, children } = familyOf(platform);
  // The father gets a page of his own, so that both stay signed in while the steps switch between
  // them.
  const phone = await anotherPage(browser, platform);
  await Promise.all([
    openSignedIn(nurse, platform, 'nurse'),
    openSignedIn(phone, platform, 'father'),
  ]);

  await test.step('the nurse writes to him about each, and he answers', async () => {
    // Both chats are written before he answers either, so he has to choose between two rooms, and
    // an answer in the wrong one would show below.
    for (const child of children) {
      await openFromMenu(nurse, 'New message', 'Messages');
      // The row names the child and, in brackets, the father: the chat is with him, about that
      // child.
      await chooseRow(nurse, nameOf(child), `${nameOf(child)} (${nameOf(father)})`);
      await button(nurse, 'Start chat').click();
      await writeMessage(nurse, 'Stop the infusion now');
      await expect(rowWith(nurse, 'Stop the infusion now')).toBeVisible();
      // Or the next text could get into the box of this chat, while the new one is still coming.
      await leaveRoom(nurse);
    }
    for (const child of children) {
      await openFromMenu(phone, 'Active messages', 'Messages');
      await phone.getByRole('button', { name: `Patient : ${nameOf(child)}` }).click();
      await expect(phone.locator('app-patient-line')).toHaveText(`Patient: ${nameOf(child)}`);
      await writeMessage(phone, `It has stopped, ${child.firstName} is well`);
      await expect(rowWith(phone, 'It has stopped')).toContainText(/Sent|Read/);
      await leaveRoom(phone);
    }
    for (const { id, firstName } of children) {
      const rooms = world.rooms.filter(({ messages }) =>
        messages.some(({ text }) => text.includes(`${firstName} is well`)),
      );
      // Comparing with a list of one catches three cases: no room got the answer, two rooms did,
      // or the room belongs to the other child.
      expect(rooms.map(({ patientId }) => patientId)).toEqual([id]);
    }
  });

  await test.step('she sends him a form for each, and he fills them in', async () => {
    await openFromMenu(nurse, 'Forms');
    await nurse.getByRole('button', { name: 'Send forms' }).click();
    await tapForm(nurse, 'Weekly symptom check');
    // Both recipients are gathered in one sending, so the form is chosen once and the search
    // repeated for each child.
    for (const child of children) {
      await searchRecipients(nurse, nameOf(child));
      const rows = nurse.locator('app-recipients').getByRole('checkbox');
      // `and` keeps only boxes that fit both locators: those in the recipient list whose name has
      // the father in brackets.
      await rows.and(nurse.getByRole('checkbox', { name: `(${nameOf(father)})` })).click();
      // Counts the ticked boxes among the rows of the present search, so a tick on a further row
      // for this child would fail here.
      await expect(rows.and(nurse.getByRole('checkbox', { checked: true }))).toHaveCount(1);
    }
    await chooserButton(nurse, 'Send').click();
    await answerAlert(nurse, 'Send');
    await closeMessage(nurse, 'has been sent');
    for (const child of children) {
      await phone.goto('/form-center/pending-forms');
      const row = formRows(phone).filter({ hasText: `Patient: ${nameOf(child)}` });
      await row.getByRole('button').first().click();
      await expect(formFrame(phone).getByText(`Patient: ${nameOf(child)}`)).toBeVisible();
      await fillWeeklyCheck(phone, `${child.firstName} feels better`);
      await closeMessage(phone, 'Your form has been submitted.');
      // `row` is looked up afresh each time, so this waits until the submitted form has left the
      // pending list.
      await expect(row).toHaveCount(0);
    }
    for (const { id, firstName } of children) {
      const filled = world.forms.filter(({ answers }) =>
        JSON.stringify(answers).includes(firstName),
      );
      // Matching against an array also fixes its length, so exactly one form may mention the
      // child. It is filed under the child's id although the father remains its recipient.
      expect(filled).toMatchObject([{ patientId: id, recipientId: father.id }]);
    }
  });

  await test.step('he signs a consent for each, which is filed under the child', async () => {
    for (const { id } of children) {
      // He receives the request and the field is his to sign, while `actsForPatientId` ties it to
      // the child.
      const request = { name: 'Consent', recipientId: father.id, actsForPatientId: id };
      documents.requestWith(platform, request, [{ fieldForUser: father.id }]);
    }
    for (const child of children) {
      await phone.goto('/document-center/pending-documents');
      const row = phone.locator('app-data-list li', { hasText: `Patient: ${nameOf(child)}` });
      await row.getByRole('button').first().click();
      await expect(phone.locator('app-signing-header')).toContainText(nameOf(child));
      await documents.sign(phone);
      await documents.confirm(phone);
      await closeMessage(phone, 'has been submitted.');
      // Read anew at each poll, since the file may be added only after the message has shown.
      // Children with the same last name are told apart by the `mrn` in the file name.
      const filed = () => world.folderFiles.at(-1)?.name;
      await expect.poll(filed).toContain(`${child.lastName}-${child.mrn}`);
    }
  });

  await test.step('he confirms a visit of each', async () => {
    // The index gives the tens of the minutes: the first child's visit starts at 09:00, the
    // second's at 09:10. So the calendar lists them in the order of `children`, and `nth(index)`
    // finds the right one. This holds for up to six children; a seventh would start at 09:60.
    const visits = children.map(({ id: patientId }, index) =>
      addVisit(world, {
        patientId,
        title: 'Port flush',
        start: `2027-03-11T09:${index}0`,
        asksPatientToConfirm: true,
        patientConfirmsFirst: true,
      }),
    );
    // Its clock shows a day on which nothing else is planned.
    const tablet = await anotherPage(browser, platform);
    await openCalendar(tablet, platform, 'father');
    for (const [index, child] of children.entries()) {
      await expect(entries(tablet, 'Port flush').nth(index)).toContainText(
        `${nameOf(child)} | Port flush`,
      );
      await viewVisit(tablet, 'Port flush', index);
      await expect(tablet.locator('app-view')).toContainText(nameOf(child));
      // The chat is opened and closed again before confirming, to see that it names the same child
      // as the visit.
      await tablet.locator('#btn-chat').click();
      await answerAlert(tablet, 'Chat');
      const chat = tablet.locator('app-chat-modal');
      await expect(chat).toContainText(`Patient: ${nameOf(child)}`);
      await chat.locator('#close').click();
      await tablet.locator('#patient-submit').click();
      await closeMessage(tablet, 'You have confirmed the visit.');
      const isConfirmed = visits.map(
        ({ patientStatus }) => patientStatus === PatientStatus.confirmed,
      );
      // With two children this expects true, false after the first round and true, true after the
      // second, so confirming one visit must leave the other as it was.
      expect(isConfirmed).toEqual(visits.map((_visit, place) => place <= index));
    }
  });
});

test('a link for each child, opened one after the other on one phone, names that child', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  switchOn(world, ConfigKeys.enableApplessMessaging);
  const { father, children } = familyOf(platform);
  // He has no account of his own.
  father.account = 'none';
  // All links are mailed before the first is opened, so his mailbox holds those for the other
  // child too, and only the text of a mail tells them apart.
  for (const { id: patientId } of children) {
    mailFormLink(world, addForm(world, { recipientId: father.id, patientId, isAppless: true }));
    const room = addRoom(world, { createdBy: 34, memberIds: [father.id], patientId });
    postMessage(platform, room, { fromId: 34, text: 'How was the night?' });
  }
  // Takes the first mail that contains the text, so the text must include the child's name.
  // Without such a mail there is no link to open.
  const linkOf = (text: string) => {
    const mail = world.mailbox.of(father).find((one) => one.text.includes(text));
    return linksIn(mail!)[0];
  };
  const open = async (child: Person, text: string): Promise<Page> => {
    await page.goto(linkOf(text));
    // While the world does not remember him yet, the link asks for the whole check; once it does,
    // the birth date is enough. Either way it is the child's date, not his own.
    const isFirst = !world.rememberedUntil.has(father.id);
    await (isFirst
      ? passCheck(page, platform, child.dateOfBirth)
      : giveBirthDate(page, child.dateOfBirth!));
    return page;
  };

  for (const child of children) {
    await open(child, `a form for ${child.firstName}`);
    await expect(formFrame(page).getByText(`Patient: ${nameOf(child)}`)).toBeVisible();
    await fillWeeklyCheck(page, `${child.firstName} was awake twice`);
    await expect(page.getByText('Your form has been submitted.').first()).toBeVisible();
  }
  // The messages repeat the words of the forms. That does no harm, because forms and rooms are
  // searched separately below.
  for (const child of children) {
    await open(child, `message about ${child.firstName}`);
    await expect(page.locator('app-patient-line')).toHaveText(`Patient: ${nameOf(child)}`);
    await writeMessage(page, `${child.firstName} was awake twice`);
    await expect(rowWith(page, 'was awake twice')).toContainText(/Sent|Read/);
  }
  for (const { id, firstName } of children) {
    // Searches the record as JSON text, wherever in it the words stand. The first name in front
    // keeps one child's record from passing for the other's.
    const isFor = (record: object) => JSON.stringify(record).includes(`${firstName} was awake`);
    expect(world.forms.filter(({ answers }) => isFor(answers))).toMatchObject([{ patientId: id }]);
    expect(world.rooms.filter(({ messages }) => isFor(messages))).toMatchObject([
      { patientId: id },
    ]);
  }
});
