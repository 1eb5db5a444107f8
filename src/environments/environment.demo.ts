import { sampleHost } from '@app/sample/sample-host';
import { KelNgUiChatbotModule } from '@shell/chatbot/chatbot-module';
import { describeClient } from './describe-client';

// The demo's page server writes the kind of client and HR server into the page, so that one build
// can show all four combinations.
const { source, services } = document.documentElement.dataset;

export const environment = describeClient(
  source === 'web' ? 'web' : 'app',
  services === 'node' ? 'node' : 'oracle',
);

// The chatbot is off unless the address asks for it: /acme/?chatbot
const chatbot = new URLSearchParams(location.search).has('chatbot');

export const host = {
  ...sampleHost,
  providers: [
    ...(sampleHost.providers ?? []),
    ...(chatbot ? [KelNgUiChatbotModule.forRoot()] : []),
  ],
};
