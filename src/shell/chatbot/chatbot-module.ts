import { inject, makeEnvironmentProviders, provideAppInitializer } from '@angular/core';
import { CHATBOT_ON } from './chatbot-on';
import { ChatbotService } from './chatbot-service';

export class KelNgUiChatbotModule {
  /** A host that lists this gets the chatbot in the top bar. The client's own builds don't. */
  static forRoot() {
    return makeEnvironmentProviders([
      { provide: CHATBOT_ON, useValue: true },
      provideAppInitializer(() => inject(ChatbotService).init()),
    ]);
  }
}
