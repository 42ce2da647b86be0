import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { HeaderComponent } from '../../shared-ui/header/header-component';

@Component({
  selector: 'app-home',
  imports: [HeaderComponent, IonContent],
  template: `
    <app-header headerTitle="MENU.HOME" />
    <ion-content />
  `,
})
export class HomePage {}
