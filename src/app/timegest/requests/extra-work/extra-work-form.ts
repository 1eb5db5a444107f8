import { Directive, inject } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { ownTexts } from '@core/config/own-texts';
import { operationOf } from '@framework/screens/bases/call-service';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { RequestForm } from '../frame/request-form';
import { ExtraWorkRequest, type ExtraWorkRequestItem } from './extra-work-request';
import { ExtraWorkService } from './extra-work-service';

/**
 * The base of the forms for extra work and for the hour bank. They send the same kind of request,
 * and in both the chosen reason fills in the field `artigo`.
 */
@Directive()
export abstract class ExtraWorkForm extends RequestForm<ExtraWorkRequestItem, ExtraWorkRequest> {
  override service = inject(ExtraWorkService);
  override updateFunc = operationOf(this.service, 'marcacaoTrabalhoSuplementar');
  protected readonly listKey = 'trabalhos';
  protected readonly premiumReadFailedText = ownTexts({
    pt: 'Não foi possível saber se há prémio de chamada.',
    en: "We can't tell whether call-out pay is due.",
  });

  protected requestOf(rows: ExtraWorkRequestItem[]): ExtraWorkRequest {
    return new ExtraWorkRequest(rows);
  }

  protected override setUpRules(row: FormGroup): void {
    if (!this.mayBeFilled('artigo')) return;
    this.whenChanged(row, 'motivo', (reason) =>
      row.get('artigo')?.setValue(asText(fieldOf(reason, 'cdArtigo'))),
    );
  }
}
