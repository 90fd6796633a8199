import { expect, test } from 'vitest';
import { ChatWindow } from '@/app/core/widgets/chat_window';

const messages = (count: number) => Array.from({ length: count }, () => ({}));

test('draws visible messages at once, then those around them one by one, nearest first', () => {
  const chat = new ChatWindow();
  const items = messages(100);
  chat.setItems(items);
  for (const item of items) chat.measured(item, 100);
  const drawn = () => [chat.drawn.from, chat.drawn.to];

  chat.draw(5000, 5800, 300);
  expect([drawn(), chat.isComplete]).toEqual([[50, 58], false]);
  const steps = [];
  while (chat.draw(5000, 5800, 300, 1)) steps.push(drawn());
  expect(steps).toHaveLength(6);
  expect(steps[1]).toEqual([49, 59]);
  expect([drawn(), chat.isComplete]).toEqual([[47, 61], true]);
  expect([chat.drawn.below, chat.drawn.above]).toEqual([4700, 3900]);
});

test('loading older messages changes neither the drawn range nor the space below it', () => {
  const chat = new ChatWindow();
  const items = messages(20);
  chat.setItems(items);
  for (const item of items) chat.measured(item, 80);
  chat.draw(800, 1200);
  const { from, to, below } = chat.drawn;
  chat.setItems([...messages(10), ...items]);
  chat.draw(800, 1200);
  expect(chat.drawn).toMatchObject({ from, to, below });
});

test('the drawn range stays within a chat that gets shorter or empty', () => {
  const chat = new ChatWindow();
  chat.setItems(messages(30));
  chat.draw(3000, 3800, 1000, 30);
  chat.setItems(messages(3));
  chat.draw(3000, 3800);
  expect([chat.drawn.from, chat.drawn.to]).toEqual([2, 3]);
  chat.setItems([]);
  chat.draw(0, 800);
  expect(chat.drawn).toEqual({ from: 0, to: 0, below: 0, above: 0 });
});
