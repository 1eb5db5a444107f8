import type { ChatbotItem, ChatbotMessage } from './chatbot-conversation';

/** One message of each kind that an assistant can send. */
export function exampleMessages(link: string): ChatbotMessage[] {
  const route = { url: '/', label: 'Teste / Rota' };
  const listText = 'Just some available actions for this item description.';
  const text =
    'Information List is used to display more complex information, it can contain multiple lines of text, a small heading and/or an image.';
  const title = 'Just some Items List';
  const items: ChatbotItem[] = [
    { title: '1. Just some List Item', text, image: 'assets/img/kel/productLogo.png', route },
    { title: '2. Just some List Item', text, link },
  ];
  return [
    { text: 'Just some text example!' },
    { text: 'Just some hint example!', hint: 'I am a hint' },
    { text: 'Just some route example!', route },
    { text: 'Just some Quick Actions example!', actions: ['Quick', 'Action'] },
    {
      lists: [
        {
          title: '1. Just some Action List Title',
          text: listText,
          actions: ['Action 1', 'Action 2'],
          route,
        },
        {
          title: '2. Just some Action List Title',
          text: listText,
          actions: ['Action 1', 'Action 2', 'Action 3'],
        },
      ],
    },
    { lists: [{ title, text: 'Items can be listed, for example:', itemsSlide: false, items }] },
    {
      lists: [
        {
          title,
          text: 'Items can be listed with different templates, for example:',
          itemsSlide: true,
          items,
        },
      ],
    },
  ];
}
