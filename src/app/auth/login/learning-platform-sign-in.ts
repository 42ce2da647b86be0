import { Service } from '@angular/core';

/** Signs in at the learning platform first, for organisations that tie it to their own provider. */
@Service()
export class LearningPlatformSignIn {
  handleTalentLMSRedirect(_idpId: string): void {}
}
