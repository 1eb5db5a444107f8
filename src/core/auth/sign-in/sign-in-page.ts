import { Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { ConfigService } from '../../config/config-service';
import { ownTexts } from '../../config/own-texts';
import { AuthService } from '../auth-service';
import { KelNgAuthForm } from './sign-in-form';
import { SignInHeader } from './sign-in-header';

@Component({
  selector: 'kel-ng-auth-login',
  imports: [KelNgAuthForm, RouterLink, SignInHeader],
  templateUrl: './sign-in-page.html',
  styleUrl: './sign-in-page.scss',
})
export class KelNgAuthLogin {
  protected readonly auth = inject(AuthService);
  protected readonly config = inject(ConfigService);
  protected readonly changeServer = ownTexts({ pt: 'Alterar o servidor', en: 'Change the server' });
}
