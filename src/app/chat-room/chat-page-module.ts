/*
 * Routes a chat room's id to the chat page and, when the module is created, hands prepareMarkup to
 * the warm-up.
 */
import { NgModule, inject } from '@angular/core';
import { RouterModule } from '@angular/router';
import { WarmUp } from '../core/state/warm-up';
import { prepareMarkup } from './markup/shown-markup';
import { ChatPage } from './page/chat-page';

@NgModule({
  imports: [
    RouterModule.forChild([{ path: ':chatRoomId', title: 'TITLES.CHAT', component: ChatPage }]),
  ],
})
export class ChatPageModule {
  constructor() {
    inject(WarmUp).add(prepareMarkup);
  }
}
