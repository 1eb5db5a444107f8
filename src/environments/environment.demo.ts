import { sampleHost } from '@app/sample/sample-host';
import { KelNgUiChatbotModule } from '@shell/chatbot/chatbot-module';
import { describeClient } from './describe-client';

// The demo's page server says what kind of client this is, so that one build can show all four.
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
