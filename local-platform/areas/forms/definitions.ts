import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { Refusal } from '../../server/route';
import { added } from '../../world/builders';
import type { World } from '../../world/world';

export type Facing = 'staff' | 'patient' | 'practitioner';

export type FieldType =
  | 'text'
  | 'textarea'
  | 'price'
  | 'select'
  | 'radio'
  | 'checkbox'
  | 'date'
  | 'time'
  | 'signature'
  | 'file'
  | 'section'
  | 'media';

export interface FormField {
  /** Also the id of its element in the page. */
  id: string;
  type: FieldType;
  label: string;
  isRequired?: boolean;
  /** Of a select or a radio group. */
  options?: string[];
  /** What an empty form holds; "1" ticks a checkbox. */
  initial?: string;
  /** The text of a section, or the name of a media field's picture. */
  content?: string;
}

/** A form as its designer made it. */
export interface FormDefinition {
  id: number;
  name: string;
  facing: Facing;
  isActive: boolean;
  /** A staff or practitioner form can do without a patient. */
  needsPatient: boolean;
  /** Staff fill in their part before it goes to its recipient. */
  isStaffFill: boolean;
  /** It stays pending once submitted, and whoever filled it may change it. */
  allowsEdit: boolean;
  /** The sender chooses who gets a copy of the completed form. */
  sendsCopies: boolean;
  /** A new fill starts from the last submission about the same patient. */
  populatesPrevious: boolean;
  /** Of `world.userTags`: the groups to which it can be sent. */
  userTagIds: number[];
  successMessage: string;
  fields: FormField[];
}

declare module '../../world/world' {
  interface World {
    formDefinitions: FormDefinition[];
  }
}

/** As `staffFacing` and `facing_new` have it. */
export const facingValues: Record<Facing, number> = {
  patient: 0,
  staff: AppConstants.staffFacingValue,
  practitioner: AppConstants.practitionerFacingValue,
};

export function addFormDefinition(
  world: World,
  fields: Partial<FormDefinition> = {},
): FormDefinition {
  const id = fields.id ?? world.nextId();
  return added(world.formDefinitions, {
    id,
    name: `Form ${id}`,
    facing: 'patient',
    isActive: true,
    needsPatient: true,
    isStaffFill: false,
    allowsEdit: false,
    sendsCopies: false,
    populatesPrevious: false,
    userTagIds: [],
    successMessage: 'Thank you. Your form has been submitted.',
    fields: [{ id: 'element_1', type: 'text', label: 'Notes' }],
    ...fields,
  });
}

export function findDefinition(world: World, id: unknown): FormDefinition | undefined {
  return world.formDefinitions.find((one) => one.id === Number(id));
}

export function requireDefinition(world: World, id: unknown): FormDefinition {
  const definition = findDefinition(world, id);
  if (!definition) throw new Refusal(404, 'We have no such form.');
  return definition;
}
