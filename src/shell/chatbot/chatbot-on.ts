import { InjectionToken } from '@angular/core';

/** Whether the chatbot is set up. An organisation can do that with `KelNgUiChatbotModule`. */
export const CHATBOT_ON = new InjectionToken('chatbot on', { factory: () => false });
