// Cards for the decks of every look.
import type { AnswerDeckProps, Choice, Proposal } from '@quendal/design-system/answer-deck'

const plain = (texts: readonly string[], title = 'Proposal'): Proposal[] =>
  texts.map((value, at) => ({ id: `card-${at + 1}`, title, value }))

const NAMES = [
  'Rename “Untitled 4” to “Spring catalogue”',
  'Archive the invoices of 2019',
  'Invite Noor Haddad to the design team',
  'Merge the two entries for Lindqvist & Sons',
  'Remove the unused price list',
  'Send the reminder on Friday',
]

const picture = (hue: number) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="420"><rect width="640" height="420" fill="hsl(${hue} 45% 72%)"/><circle cx="470" cy="120" r="52" fill="hsl(${hue + 40} 80% 88%)"/><path d="M0 420 190 190l130 140 90-90 230 180z" fill="hsl(${hue} 40% 42%)"/></svg>`,
  )}`

const quiz = (id: string, value: string, labels: readonly string[], right: number, why: string): Proposal => ({
  id,
  title: 'Geography',
  value,
  answers: labels.map((label, at): Choice => ({ id: `o${at}`, label, edge: ['up', 'right', 'down', 'left'][at] })),
  correct: `o${right}`,
  back: { text: why },
})

interface DeckSample {
  readonly proposals: readonly Proposal[]
  readonly answers?: readonly Choice[]
  readonly props?: Partial<AnswerDeckProps>
}

const LONG = 'The tenant may end the lease early when '.repeat(13)

export const DECK_SAMPLES: Readonly<Record<string, DeckSample>> = {
  confirm: {
    proposals: [
      {
        id: 'card-0',
        title: 'Suggested by Ada',
        value: 'Change the delivery address of order 1042 to Harbour Street 7',
        recommendation: { answer: 'yes', reason: 'The customer wrote so yesterday.' },
        tag: 'Order',
      },
      ...plain(NAMES),
      { id: 'long', title: 'Lease', value: LONG },
    ],
  },
  decide: {
    proposals: plain(NAMES),
    props: { atOnce: { mode: 'batch' } },
  },
  sort: {
    proposals: plain(['The parcel came two weeks late.', 'Great colours!', 'How do I change my password?'], 'Message'),
    answers: [
      { id: 'complaint', label: 'Complaint', tone: 'destructive' },
      { id: 'praise', label: 'Praise', tone: 'success' },
      { id: 'question', label: 'Question', tone: 'info' },
      { id: 'other', label: 'Other', tone: 'neutral' },
    ],
  },
  rate: {
    proposals: plain(['The new home page', 'The way to the checkout', 'The confirmation mail'], 'How clear is it?'),
    props: { ends: { low: 'Confusing', high: 'Clear' } },
  },
  quiz: {
    proposals: [
      quiz(
        'q1',
        'Which of these cities is the capital of Australia?',
        ['Sydney', 'Canberra', 'Perth', 'Hobart'],
        1,
        'It was built as a compromise between Sydney and Melbourne.',
      ),
      quiz(
        'q2',
        'Which river runs through Vienna?',
        ['The Rhine', 'The Elbe', 'The Danube'],
        2,
        'It passes four capitals.',
      ),
      quiz('q3', 'What is the highest mountain of Africa?', ['Mount Kenya', 'Kilimanjaro'], 1, ''),
    ],
    answers: [{ id: 'skip', label: 'Skip', later: true }],
    props: { retake: { onRound: () => undefined } },
  },
  study: {
    proposals: [
      ['la ventana', 'the window'],
      ['el puente', 'the bridge'],
      ['la cuchara', 'the spoon'],
    ].map(([value = '', text], at) => ({ id: `word-${at}`, title: 'Spanish', value, back: { text } })),
    props: { predict: true },
  },
  answer: {
    proposals: plain(['What should we call the new team?', 'Which day suits you best?'], 'Question'),
    answers: [
      { id: 'text', label: 'Write an answer', words: 'required', meaning: 'edit', tone: 'primary' },
      { id: 'later', label: 'Skip', later: true },
    ],
  },
  picture: {
    proposals: [20, 140, 220, 300].map((hue, at) => ({
      id: `photo-${at}`,
      title: 'Keep it?',
      value: ['Harbour', 'Valley', 'Lake', 'Dusk'][at] ?? '',
      media: { src: picture(hue), alt: 'A landscape' },
    })),
  },
  rows: { proposals: [...plain(NAMES), { id: 'long', title: 'Proposal', value: LONG, line: 'From the archive' }] },
  tag: {
    proposals: plain(
      ['The waiter was kind, but the soup was cold and much too salty.', 'Lovely view, and a quick lift.'],
      'Review',
    ),
    props: { tour: undefined },
  },
}
