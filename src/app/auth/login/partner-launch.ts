import { Service } from '@angular/core';
import { Params } from '@angular/router';

/** Signs in whom a partner system sends here to handle a document or form of one patient. */
@Service()
export class PartnerLaunch {
  /** @param _launch the query of the address that opened the login page */
  harbrookWorkflow(_launch: Params): void {}
}
