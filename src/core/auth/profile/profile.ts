import { NgTemplateOutlet } from '@angular/common';
import { Component } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { TourStep } from '../../tour/tour-step';
import { AccountActions } from '../account-actions';
import { UserAvatar } from '../user-avatar';

@Component({
  selector: 'kel-ng-auth-profile',
  imports: [MatButton, MatIcon, NgTemplateOutlet, TourStep, UserAvatar],
  host: { class: 'kel-card' },
  templateUrl: './profile.html',
  styleUrl: './profile.scss',
})
export class KelNgAuthProfile extends AccountActions {
  protected offersChangePass(): boolean {
    return true;
  }
}
