import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ChatPage } from './page/chat-page';

@NgModule({ imports: [RouterModule.forChild([{ path: ':chatRoomId', component: ChatPage }])] })
export class ChatPageModule {}
