export { FormService } from './worklist/form-service';
export type * from './worklist/form-worklist-item';
export { formWorklistQuery } from './worklist/worklist-query';
export type { FormWorklistQuery } from './worklist/worklist-query';
