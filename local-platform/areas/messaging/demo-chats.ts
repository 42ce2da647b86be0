// What people have written at the demo clinic in the last weeks.
import { MessagePriority } from '../../../src/app/core/constants/chat-enumerations';
import { dateIn, weekdayIn } from '../../world/demo-time';
import type { Message } from './messages';
import type { RoomFields } from './rooms';

/**
 * The optional third part is spread last over the message that addDemoChat builds, so a field
 * given there wins over the computed ones, `sent` and `id` included. Example: `[maria, 'It says
 * ...', urgent]` becomes a message from 61 with a high priority.
 */
export type Line = [fromId: number, text: string, fields?: Partial<Message>];

/**
 * A script for one room, which demo-rooms.ts turns into a real one. Of the inherited room fields
 * it passes on `kind`, `subject`, `siteIds`, `groupId`, `patientId`, `admissionId` and `tagIds`;
 * another one would pass the type check here and then have no effect. With a `groupId`, sites and
 * members that are left out come from that group.
 */
export interface DemoChat extends Partial<RoomFields> {
  /** When the last line was written; the others came in the hour or two before it. */
  daysAgo: number;
  /** Beside those who write. The first writer began the chat. */
  memberIds?: number[];
  /**
   * Oldest first, and at least one: the first line's sender becomes the room's creator, an
   * attachment goes to the first message, and a masked reply takes its patient from there. Ten is
   * the upper limit, because of the way message ids are built from the room's.
   */
  lines: Line[];
  /** Who has not seen the last line yet. */
  unreadBy?: number[];
  /**
   * User ids, each pinning the chat in that user's own inbox. An id that is not a member of the
   * room does nothing, since the states are set by going through the members.
   */
  pinnedBy?: number[];
  /**
   * Each member listed here gets their own id as the archive mark, not a boolean, and the chat
   * leaves their inbox for the archive. For the others it stays where it was.
   */
  archivedBy?: number[];
  /**
   * Flag level by user id, for the thread as a whole and not for one of its messages. `{ [ann]: 3
   * }` is `{ 34: 3 }`: Ann has level 3, and members without an entry keep the flag that their new
   * room gave them.
   */
  flags?: Record<number, number>;
  /** The title of a document that comes with the first line. */
  attachment?: string;
}

/**
 * Names and ids are matched by position, so a new name needs its id at the same place in the other
 * list; 37 is left out, which makes Priya 38. The ids have to be those of people in the seeded
 * world, and the groups in demo-rooms.ts repeat them as plain numbers.
 */
const [ann, tom, ruth, priya, daniel, grace, omar, helen] = [34, 35, 36, 38, 39, 40, 41, 42];
/**
 * Not in ascending order: Elena is 151 and Wei, after her, 72. Maria and George are also the
 * patients of the two care group chats below. Other people outside the staff write under bare ids
 * between 101 and 118.
 */
const [maria, george, joan, elena, wei] = [61, 62, 71, 151, 72];
/**
 * Each chat below with one of these three names its `siteIds` itself; keep that up when adding
 * one, as there is no group here from which the sites could come.
 */
const [nadia, leo, tina] = [81, 82, 83];
/**
 * Tag ids, which work on a whole chat as well as on a single line: `lineCare` is on one answer
 * about the dressing, but on the entire chat with Frank. The inbox's tag filter finds a thread
 * either way.
 */
const [delivery, lineCare, pump, refill, waiting] = [401, 402, 403, 404, 405];
/**
 * One object shared by several lines. Each message gets a clone of it when the rooms are built, so
 * changing a message later does not reach this constant or the other lines.
 */
const urgent = { priority: MessagePriority.HIGH };
/**
 * Marks a single line and not its chat. The inbox compares priorities message by message, so a
 * thread can match through one line while the answers beside it have another priority.
 */
const canWait = { priority: MessagePriority.LOW };

/**
 * Puts the two parts that each chat needs in front, and the rest into `fields`, which is spread
 * last. It runs while the module loads, so weekdays and dates inside the texts are fixed from then
 * on, whereas the times of the messages are worked out whenever a world is seeded. Without a
 * `kind` in `fields`, the choice is left to addRoom.
 */
function chat(daysAgo: number, lines: Line[], fields: Partial<DemoChat> = {}): DemoChat {
  return { daysAgo, lines, ...fields };
}

/** Their ids count up from 1001. */
// prettier-ignore
export const directChats: DemoChat[] = [
  chat(0.1, [
    [maria, 'My pump beeps every few minutes since this morning.'],
    [ruth, 'Does the display show a code, Maria?'],
    [maria, 'It says <b>AIR IN LINE</b>.', urgent],
  ], { subject: 'Pump alarm', memberIds: [ann], unreadBy: [ann, ruth], pinnedBy: [ann], tagIds: [pump] }),
  chat(0.4, [
    [tom, `Can you take the 2 pm visit in Eastgate on ${weekdayIn(2)}?`],
    [ann, 'Yes, if the 11 am one stays where it is.'],
    [tom, 'It does. Thank you!'],
  ], { subject: `${weekdayIn(2)} route`, siteIds: [9], unreadBy: [ann] }),
  chat(1.8, [
    [omar, `Your supplies arrive on ${weekdayIn(1)} between 9 and 12.`],
    [joan, 'We will be home. Please ring twice, George is hard of hearing.'],
  ], { subject: `Delivery on ${weekdayIn(1)}`, memberIds: [george], unreadBy: [omar, george] }),
  chat(6, [
    [nadia, `We can send a nurse for the nights of ${dateIn(5)} and ${dateIn(6)}.`],
  ], { subject: 'Night coverage', siteIds: [7], memberIds: [ann, tom], archivedBy: [ann] }),
  chat(0.6, [
    [101, 'The dressing is lifting at one corner after my shower.'],
    [ann, 'Is the site itself dry, and is there any redness?'],
    [101, 'Dry, and it looks the same as at your last visit.'],
    [ann, `Good. Tape the corner down for now. I will change it on ${weekdayIn(1)} at 11.`, { tagIds: [lineCare] }],
  ]),
  chat(0.9, [
    [helen, 'Mr. Whitman\'s trough came back at 22. Hold tonight\'s dose, please.', urgent],
    [ann, 'Held. I have called him and will draw again at 8.'],
    [omar, 'I will recalculate once the morning level is in.'],
  ], { flags: { [ann]: 3 }, tagIds: [waiting] }),
  chat(1.2, [
    [wei, 'Lily slept through the whole infusion last night.'],
    [ann, 'That is lovely to hear. Any headache this morning?'],
    [wei, 'None, and she has had breakfast.'],
  ]),
  chat(1.5, [
    [ann, `Good morning Nora. May I come at 9:30 instead of 9 on ${weekdayIn(3)}?`],
    [103, 'That suits us even better. Mark will let you in.'],
  ]),
  chat(2.2, [
    [joan, 'We are down to four saline flushes.'],
    [ann, `Thank you for telling us early. Thirty more come with ${weekdayIn(1)}'s delivery.`],
  ], { tagIds: [refill, delivery], unreadBy: [joan] }),
  chat(2.6, [
    [tina, 'Our nurse could not get a blood return from Mrs. White\'s port today. It flushes well.'],
    [ann, 'Please have her try again lying down. If there is still none, I will ask for an order.'],
    [tina, 'That worked, thank you. The labs are on their way.'],
  ], { siteIds: [9] }),
  chat(3.1, [
    [109, 'Can the bags stay out of the fridge during a four-hour drive?'],
    [omar, 'Yes, in the cooler that we sent, with both ice packs. Do not let them freeze.'],
  ], { memberIds: [ann] }),
  chat(3.7, [
    [priya, 'Do you have a spare pole clamp in your car?', canWait],
    [ann, 'Two. I will leave one at the front desk.'],
  ]),
  chat(4.3, [
    [110, 'I feel a little queasy about an hour after each dose.'],
    [ann, 'Are you keeping food and water down?'],
    [110, 'Yes, it passes by lunch.'],
    [ann, 'I have told Dr. Strand. Write at once if you vomit or get a rash.'],
  ], { flags: { [ann]: 2 } }),
  chat(5, [
    [elena, 'Buenos días. Necesito ayuda, por favor.', { language: 'es-US' }],
    [elena, 'I am staying with my mother next week. Could you show me how to flush the line?'],
    [ann, `Gladly. Plan for half an hour at ${weekdayIn(1)}'s visit.`],
  ]),
  chat(5.5, [
    [leo, `The immune globulin for Ms. Whitby ships on ${weekdayIn(2)}, signature required.`],
    [ann, 'Thank you. She is home after 3 pm.'],
  ], { siteIds: [9], tagIds: [delivery] }),
  chat(7.2, [
    [ann, `Your labs from ${weekdayIn(-9)} look good, Kenji. We stay on the same dose.`],
    [114, 'What a relief. Thank you for letting me know.'],
  ]),
  chat(8.4, [
    [116, `I go back to work on ${dateIn(4)}. Are evening visits possible?`],
    [tom, 'They are, until 7 pm. I have moved yours to Tuesdays at 6.'],
  ], { memberIds: [ann] }),
  chat(9.6, [
    [117, 'Where do I take the full sharps container?', canWait],
    [ann, 'Close the lid and give it to our driver. He will leave you a new one.'],
  ]),
  chat(11, [
    [ann, 'Frank, how is the arm today?'],
    [118, 'The swelling is gone and the tape measure says 31 cm again.'],
  ], { tagIds: [lineCare] }),
  chat(12.5, [
    [107, 'The power was out for two hours. The pump ran on its battery.'],
    [ann, 'Well done. Leave it plugged in tonight so that it charges fully.'],
  ], { tagIds: [pump] }),
  chat(14, [
    [daniel, `I am covering your Eastgate patients on ${dateIn(10)}. Anything I should know?`],
    [ann, 'Mr. Petrov has a large, friendly dog. Mrs. White likes a call when you set out.'],
  ]),
  chat(16, [
    [112, 'My insurance changes on the first. What do you need from me?'],
    [ann, 'A photo of both sides of the new card is enough. You can send it here.'],
  ]),
  chat(18, [
    [ann, 'Welcome, Hannah. I am your nurse, and you can write to me here whenever you like.'],
    [113, 'Thank you! I am a bit nervous about the first infusion.'],
    [ann, 'Most people are. I will stay with you from start to finish.'],
  ], { attachment: 'Your first infusion' }),
  chat(21, [
    [102, 'May I swim with the line in if I cover it?'],
    [ann, 'Not until it is out, I am afraid. Showers with the sleeve on are fine.'],
  ]),
  chat(24, [
    [ann, `Maria, your first visit at home is on ${dateIn(-14)} at 10.`],
    [maria, 'Thank you, I have put it on the calendar.'],
  ]),
  chat(13, [
    [104, 'The driver left a box for somebody else at my door.'],
    [ann, 'I am sorry. Please leave it closed; he will collect it within the hour.'],
    [104, 'He has been here. All sorted.'],
  ], { archivedBy: [ann] }),
  chat(48, [
    [ann, 'Could you cover my Friday? I have a recertification class.'],
    [priya, 'Of course. Send me the list on Thursday.'],
  ]),
  chat(0.3, [
    [111, 'Nobody has come yet. Was my visit today?'],
    [grace, 'It is, Rosa. I am held up on the bridge and will be there in twenty minutes.'],
  ], { memberIds: [tom], unreadBy: [tom] }),
  chat(2.9, [
    [tom, `Can Aldermoor take a start of care in Harbour Street on ${weekdayIn(3)}?`],
  ], { siteIds: [7], memberIds: [nadia], unreadBy: [nadia] }),
];

/** Their ids count up from 1101. */
// prettier-ignore
export const groupChats: DemoChat[] = [
  chat(0.7, [
    [tom, 'Who can take the on-call phone this weekend?'],
    [priya, 'I can do Saturday.'],
    [tom, 'Thank you. That leaves Sunday, Ann.', { mentionedIds: [ann] }],
    [ann, 'Sunday is fine.'],
  ], { kind: 'message-group', groupId: 201, subject: 'Weekend on-call' }),
  chat(4.8, [
    [ruth, 'The 10 ml saline syringes are on back order. Use two of 5 ml until further notice.'],
    [priya, 'Noted, I will tell my patients.'],
  ], { kind: 'message-group', groupId: 201, subject: 'Supplies' }),
  chat(3.4, [
    [omar, 'Orders for tomorrow\'s compounding close at 2 pm today.'],
  ], { kind: 'message-group', groupId: 202, subject: 'Pharmacy questions' }),
  chat(1.1, [
    [ann, 'Week three of six. The site is clean and she manages the pump by herself.'],
    [ruth, 'Creatinine is steady at 0.9. No change from pharmacy.'],
    [helen, `Continue as ordered. I will see her on ${dateIn(12)}.`],
  ], { kind: 'pdg', patientId: maria, admissionId: 'adm-61-1', siteIds: [7], subject: 'Care plan' }),
  chat(9, [
    [priya, 'Joan is doing all of George\'s flushes now, and doing them well.'],
    [ann, 'Then we can go down to one visit a week.'],
  ], { kind: 'pdg', patientId: george, admissionId: 'adm-62-1', siteIds: [9], subject: 'Visit frequency' }),
  chat(2.4, [
    [tom, `A storm is expected on ${weekdayIn(3)}. Deliveries go out a day early, and we will call you about visits.`, urgent],
  ], { kind: 'broadcast', memberIds: [ann, priya, ruth, maria, george, joan, 101, 103], unreadBy: [maria, 101] }),
];

/** The nurse asks several patients at once; two have answered. */
export const maskedQuestion: DemoChat = chat(
  4,
  [[ann, 'Flu shots have arrived. Would you like yours at your next visit?']],
  { kind: 'masked', subject: 'Flu shots', memberIds: [maria, 101, 103, 110] },
);

/**
 * The first writer of each is the patient whose reply it is, so 101 gets room 1202 and 103 gets
 * 1203, under the question's 1201. Both are younger than the question's 4 days. Their message ids,
 * from 12020 on, also lie above the question's 12010, and by that the inbox shows these two
 * patients their reply in its place, while 61 and 110 keep the question. Room fields such as a
 * subject would be ignored here; the lines, the age and the members' states are used.
 */
export const maskedReplies: DemoChat[] = [
  chat(3.9, [
    [101, 'Yes please.'],
    [ann, `I will bring it on ${weekdayIn(1)}.`],
  ]),
  chat(3.5, [[103, 'I had mine at the pharmacy last week, thank you.']]),
];
