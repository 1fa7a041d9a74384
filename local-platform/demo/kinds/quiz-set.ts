import { type DemoKind, listOf, schemaOf, TEXT } from './kind'

export const QUIZ_SET: DemoKind = {
  kind: 'quiz_set',
  label: 'Quiz',
  metadata: { family: 'learning', loading_component: 'quiz', presentation: { menu_rows: ['fullscreen', 'window'] } },
  schema: schemaOf(
    'quiz_set',
    {
      title: TEXT,
      questions: listOf({
        type: 'object',
        properties: { question: TEXT, options: listOf(TEXT), correct_answer: TEXT, explanation: TEXT },
        required: ['question'],
      }),
    },
    ['questions'],
  ),
  sample: {
    __kind: 'quiz_set',
    title: 'Rivers',
    questions: [
      { question: 'Which river meets the sea at Lisbon?', options: ['Douro', 'Tagus'], correct_answer: 'Tagus' },
    ],
  },
}
