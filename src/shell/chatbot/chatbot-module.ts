import { inject, makeEnvironmentProviders, provideAppInitializer } from '@angular/core';
import { CHATBOT_ON } from './chatbot-on';
import { ChatbotService } from './chatbot-service';

export class KelNgUiChatbotModule {
  /**
   * An organisation that adds this to its providers gets the chatbot in the top bar. Of our own
   * builds only the demo has it, with `?chatbot` in the address.
   */
  static forRoot() {
    return makeEnvironmentProviders([
      { provide: CHATBOT_ON, useValue: true },
      provideAppInitializer(() => inject(ChatbotService).init()),
    ]);
  }
}
