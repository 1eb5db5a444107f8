import { InjectionToken } from '@angular/core';

/** Whether a host has set the chatbot up: without that there is no conversation to show. */
export const CHATBOT_ON = new InjectionToken('chatbot on', { factory: () => false });
