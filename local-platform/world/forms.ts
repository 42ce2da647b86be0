/*
 * Seeds the demo's form entries, with ids that point into `demoPeople` and dates counted back from
 * the call.
 */
import { daysAgo } from './clock';

export interface FormEntry {
  id: number;
  name: string;
  state: 'pending' | 'completed' | 'archived' | 'draft';
  /** Who sees it in the form center. */
  userIds: number[];
  patientId: number;
  sent: number;
}

export function demoForms(): FormEntry[] {
  return [
    {
      id: 2001,
      name: 'Weekly symptom check',
      state: 'pending',
      userIds: [34, 61],
      patientId: 61,
      sent: daysAgo(1),
    },
    {
      id: 2002,
      name: 'Catheter site assessment',
      state: 'draft',
      userIds: [34],
      patientId: 62,
      sent: daysAgo(2),
    },
    {
      id: 2003,
      name: 'Supply count',
      state: 'pending',
      userIds: [35, 62, 71],
      patientId: 62,
      sent: daysAgo(3),
    },
    {
      id: 2004,
      name: 'Home safety checklist',
      state: 'completed',
      userIds: [34, 35, 61],
      patientId: 61,
      sent: daysAgo(9),
    },
  ];
}
