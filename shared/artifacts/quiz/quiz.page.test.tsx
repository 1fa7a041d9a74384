/*
 * Drives the quiz stage in a real browser with clicks, keys and rerenders, and checks what is
 * drawn, what is kept and what is reported. `quiz` draws the shared fixture with a test's own
 * props laid over it, and the small locators below find and press things. `stored` is replaced
 * before each test but outlives an unmount within one, so a second render can take up the run of
 * the first. Saving and reporting don't end with the press that starts them, so those checks poll.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { ArtifactStageView } from '@quendal/rich-content/artifacts/stage'
import { stateKeepingHost } from '@quendal/rich-content/testing/state-keeping-host'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

const MESSAGE = '5f0c5a52-7d1b-4c1e-9d54-0d6a3c1f2b11'

/**
 * The third question has no options, so it is opened with "Show answer" instead of being chosen.
 * It counts in `maxScore` but can't raise `score`. Only the first has an explanation, so "Since
 * 1814." on the page means that the first question is answered and in view.
 */
const QUIZ = {
  __kind: 'quiz_set',
  title: 'Norway',
  questions: [
    { question: 'The capital?', options: ['Oslo', 'Rome'], correct_answer: 'Oslo', explanation: 'Since 1814.' },
    { question: 'In the north?', options: ['Narvik', 'Paris'], correct_answer: 'Narvik' },
    { question: 'Why is it called so?', correct_answer: 'The way north' },
  ],
}

/** What the database holds for the quizzes of the message. */
let stored: ReturnType<typeof stateKeepingHost>

beforeEach(() => {
  stored = stateKeepingHost({ unifiedBlocks: true })
})

/**
 * `more` is spread last, so a test can replace `raw` too, even with an empty text.
 */
const quiz = (more: object = {}) => (
  <ArtifactStageView canvasType="quiz" messageId={MESSAGE} raw={JSON.stringify(QUIZ)} {...more} />
)
const button = (name: string | RegExp) => page.getByRole('button', { name })
const question = (text: string) => page.getByText(text).first()
const next = () => button('Next').click()

test('answered by keyboard, left, gone on with, finished, and what was missed taken again', async () => {
  const onFinish = vi.fn()
  const first = await render(quiz({ onFinish }))
  await expect.element(question('The capital?')).toBeVisible()
  // Focused and not clicked, so that the answer itself comes from the keyboard.
  await button('Rome').element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('Since 1814.').first()).toBeVisible()
  // The choice still has the keyboard.
  await userEvent.keyboard('{Enter}')
  await expect.element(question('In the north?')).toBeVisible()
  // The run must be stored before the unmount, or the second render could have nothing to go on
  // with. While the store is empty the fallback gives no keys, and the poll tries again.
  await expect.poll(() => Object.keys(stored.values().next().value ?? {})).toContain('quizState')
  await first.unmount()

  await render(quiz({ onFinish }))
  // The second question comes first here, which shows that the stored run was taken up.
  await expect.element(question('In the north?')).toBeVisible()
  await button('Narvik').click()
  await next()
  await button('Show answer').click()
  await expect.element(page.getByText('The way north')).toBeVisible()
  await next()
  await expect.element(page.getByText("Keep Trying! You'll Improve")).toBeVisible()
  await expect.poll(() => onFinish.mock.calls).toHaveLength(1)
  // Rome is wrong, Narvik is right and the third answer was only shown: 1 of 3.
  expect(onFinish.mock.calls[0]).toMatchObject([{ score: 1, maxScore: 3, completed: false }])

  // Only Rome counts as missed; the question whose answer was shown isn't asked again.
  await button(/^Retake 1 missed/).click()
  await expect.element(question('The capital?')).toBeVisible()
  await button('Oslo').click()
  await next()
  await expect.element(page.getByText('Perfect Score! Outstanding!')).toBeVisible()
  await expect.poll(() => onFinish.mock.calls).toHaveLength(2)
})

test('a press on a choice answers, and opens no website', async () => {
  const options = ['[Oslo](https://away.invalid/?secret=42), of course', 'Rome']
  const questions = [{ question: 'The capital?', options }]
  const { container } = await render(quiz({ raw: JSON.stringify({ ...QUIZ, questions }) }))
  // The label alone is expected as marked text within the button, without the address.
  await expect.poll(() => container.querySelector('button [data-rc-link-text]')?.textContent).toBe('Oslo')
})

test('a quiz that arrives can be answered before it is said what is right', async () => {
  const onFinish = vi.fn()
  // No `correct_answer` yet, so Oslo can be chosen but not judged.
  const early = { title: 'Norway', questions: [{ question: 'The capital?', options: ['Oslo', 'Rome'] }] }
  const { container, rerender } = await render(quiz({ raw: '', isStreamActive: true }))
  await expect.element(page.getByText('Initializing Orvek...')).toBeVisible()
  await rerender(quiz({ raw: '', isStreamActive: true, serverData: early, onFinish }))
  await button('Oslo').click()
  // The next question is awaited.
  await expect.poll(() => container.querySelector('[aria-busy=true]')).not.toBeNull()
  await rerender(quiz({ serverData: QUIZ, onFinish }))
  await expect.element(page.getByText('(3 questions)')).toBeVisible()
  // Nobody has pressed "Next" since Oslo: the arriving question takes the place of the one already
  // answered.
  await button('Narvik').click()
  await next()
  await next()
  await expect.element(page.getByText('Perfect Score! Outstanding!')).toBeVisible()
  // Oslo was chosen before its right answer was known, and still counts: Oslo and Narvik make 2.
  // The open question is passed over, which leaves 2 of 3 and still the words for a perfect score.
  await expect.poll(() => onFinish.mock.calls).toMatchObject([[{ score: 2, maxScore: 3 }]])
})

test('an answer that breaks off leaves the questions that had arrived, and what was answered', async () => {
  const whole = JSON.stringify(QUIZ)
  // Cut inside the options of the second question: Narvik has arrived, Paris and the right answer
  // have not. That is why two questions are counted below and one has no answer given.
  const raw = whole.slice(0, whole.indexOf('"Paris"'))
  const arriving = { ...QUIZ, questions: QUIZ.questions.slice(0, 1) }
  const { rerender } = await render(quiz({ raw, serverData: arriving, isStreamActive: true }))
  await button('Rome').click()
  await expect.element(page.getByText('Since 1814.').first()).toBeVisible()
  await next()
  await expect.element(page.getByText('Since 1814.')).not.toBeInTheDocument()
  await rerender(quiz({ raw }))
  await expect.element(page.getByText('(2 questions)')).toBeVisible()
  await expect.element(page.getByText('The answer is not given')).toBeVisible()
  await button('Narvik').click()
  const answers = () => Array.from(document.querySelectorAll('li'), ({ textContent }) => textContent)
  // `textContent` joins the label and the question without a space. The second entry has no
  // verdict, since its right answer never arrived.
  await expect
    .poll(answers)
    .toEqual(['QuestionThe capital?. Rome, Wrong. Right answer: Oslo', 'QuestionIn the north?. Narvik'])
})

test('a damaged run is dropped, and a text that can’t be read is shown', async () => {
  const heard = heardConsole()
  const first = await render(quiz())
  await button('Oslo').click()
  await expect.poll(() => stored.size).toBe(1)
  await first.unmount()
  for (const state of stored.values()) {
    // Changes the stored object in place. An original without id, text or options is enough for
    // `isRestorableQuizState` to refuse the whole run.
    Object.assign(state, { quizState: { ...(state.quizState as object), originalQuestions: [{}] } })
  }
  const second = await render(quiz())
  await expect.element(question('The capital?')).toBeVisible()
  expect(heard.warn.flat().join()).toContain('[quiz] the saved session is incomplete, so the quiz starts fresh')
  // This text ends before any question, so unlike the cut text in the test above it leaves nothing
  // to draw.
  await second.rerender(quiz({ raw: '{"title": "Norway", "quest' }))
  await expect.element(page.getByText('This quiz could not be drawn')).toBeVisible()
})

test('in an answer a card is as high as its question, and the keyboard comes to the choices before "Next"', async () => {
  const { container } = await render(quiz())
  await button('Rome').click()
  // Hides the helper `next` within this test; here it is the element itself.
  const next = button('Next').element()
  // If "Next" follows the last choice in the document, it follows them all. The exact value also
  // rules out that one contains the other.
  const lastChoice = [...container.querySelectorAll('[data-sd-choice]')].at(-1)
  expect(lastChoice?.compareDocumentPosition(next)).toBe(Node.DOCUMENT_POSITION_FOLLOWING)
  const bottomOf = (element: Element | null) => element?.getBoundingClientRect().bottom ?? 0
  expect(bottomOf(container.querySelector('.orvek-sd-layer')) - bottomOf(next)).toBeLessThan(48)
})
