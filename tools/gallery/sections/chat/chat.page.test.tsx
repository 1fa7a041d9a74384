/*
 * Drives the chat section in a real browser against the local agent service, largely by keyboard,
 * and checks what is shown, announced and focused. Tests that send a message first set the pace of
 * answers through the control endpoint: slow enough to act while one streams in, or zero to let it
 * finish. Several then reopen the window, to see that the conversation comes back whole.
 */
import { loadChatMarkdown } from '@quendal/rich-content/late-parts'
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { checkSections } from '../../testing/check-sections'
import ChatSection from './chat'

// Loaded up front, so that no test waits for it in the middle of an answer.
await loadChatMarkdown()
// The section keeps its conversation id in local storage; without this a test would reopen the
// conversation of the one before.
beforeEach(() => localStorage.clear())

await checkSections(({ group }) => group === 'chat')

const control = (name: string, ...parameters: unknown[]) =>
  fetch('/agents/control', {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ name, parameters }),
  })

/**
 * Locators look for their element when they are used, so they can be made before anything is
 * rendered.
 */
const field = page.getByRole('textbox', { name: 'Message' })
const messages = page.getByRole('log', { name: 'Messages' })
const status = page.getByRole('status')

async function write(text: string) {
  await field.fill(text)
  await userEvent.keyboard('{Enter}')
}

test('the first words show while the next are still to be written', async () => {
  await control('setLives', { answerLine: 1 })
  await render(<ChatSection />)
  await write('Onemoment please, there is more to come after this')
  // The exact match passes over the message just sent, which begins with the same word.
  await expect.element(messages.getByText('Onemoment', { exact: true })).toBeVisible()
  await expect.element(status).toHaveTextContent('The agent is answering.')
  // At a word a second the eight words still to come would take about eight seconds more.
  await control('setLives', { answerLine: 0 })
  await expect.element(status).toHaveTextContent('The answer is complete.')
})

test('every letter that is typed stands in the field, and the field stays as high as it was', async () => {
  await render(<ChatSection />)
  const heightOf = () => field.element().closest('[data-composer-card]')?.getBoundingClientRect().height
  const empty = heightOf()
  await field.click()
  await userEvent.keyboard('Hello, all ll')
  await expect.element(field).toHaveValue('Hello, all ll')
  expect(heightOf()).toBe(empty)
})

test('messages are sent, queued, taken back and stopped by keyboard alone', async () => {
  await control('setLives', { answerLine: 0.2 })
  await render(<ChatSection />)
  await write('long')
  await expect.element(page.getByRole('button', { name: 'Stop' })).toBeVisible()
  await write('Second')
  const takeBack = page.getByRole('button', { name: 'Take back: Second' })
  await expect.element(takeBack).toBeVisible()
  // Walks backwards until the button has focus. The limit of ten steps keeps an unreachable button
  // from hanging the test.
  for (let step = 0; step < 10 && document.activeElement !== takeBack.element(); step += 1) {
    await userEvent.keyboard('{Shift>}{Tab}{/Shift}')
  }
  await userEvent.keyboard('{Enter}')
  await expect.element(field).toHaveValue('Second')
  await expect.element(field).toHaveFocus()
  const stop = page.getByRole('button', { name: 'Stop' })
  // Focus is back in the message field, so this walk goes forwards.
  for (let step = 0; step < 10 && document.activeElement !== stop.element(); step += 1) await userEvent.tab()
  await userEvent.keyboard('{Enter}')
  await expect.element(status).toHaveTextContent('The answer has ended early.')
  await expect.element(field).toHaveFocus()
})

test("the agent's question is said, and once it is answered the keyboard is in the message field", async () => {
  await control('setLives', { answerLine: 0 })
  await render(<ChatSection />)
  await write('question')
  await expect.element(status).toHaveTextContent('Which city is it about?')
  await messages.getByRole('textbox', { name: 'Which city?' }).fill('Rotterdam')
  await userEvent.keyboard('{Enter}')
  await expect.element(field).toHaveFocus()
  await expect.element(status).not.toHaveTextContent('Which city is it about?')
})

// These are button labels from `STREAM_FAULTS` in chat.tsx and must match them to the letter.
test.each(['Cut', 'Cut within a character', 'End without an end', 'Send lines twice', 'Send noise'])(
  'an answer ends whole, and its turn is one: %s',
  async (fault) => {
    await control('setLives', { answerLine: 0.05 })
    await render(<ChatSection />)
    // Umlauts and ß take two bytes each in UTF-8, so a cut can fall within one.
    await write('ä1 ö2 ü3 ß4 ä5 ö6 ü7 ß8 ä9 ö10 ü11 ß12')
    // The first match is the message sent, the second its answer; waiting for that makes sure the
    // fault strikes an answer that has begun.
    await expect.element(messages.getByText('ä1 ö2', { exact: false }).nth(1)).toBeVisible()
    // Without `exact`, `Cut` would also match the longer labels that contain it.
    await page.getByRole('button', { name: fault, exact: true }).click()
    await page.getByRole('button', { name: 'Close the window and open it again' }).click()
    // Two matches are the message and the whole answer. One would mean an answer that stayed cut,
    // three a doubled one.
    await expect
      .poll(() => messages.getByText('ä1 ö2 ü3 ß4 ä5 ö6 ü7 ß8 ä9 ö10 ü11 ß12', { exact: true }).elements().length)
      .toBe(2)
    // A count of 1 shows that making the answer whole did not add the message a second time.
    await page.getByRole('button', { name: 'Count the turns' }).click()
    await expect.element(page.getByText('The service has 1.')).toBeVisible()
  },
)

test('what an answer proposes is a card, applied once and by keyboard, and the end stays in sight', async () => {
  await control('setLives', { answerLine: 0.005 })
  await render(<ChatSection />)
  await write('directives')
  await expect.element(messages.getByText('Context compacted', { exact: false })).toBeInViewport()
  // The code of its card may come after all that stands below it.
  await expect.element(messages.getByText('Delete Task')).toBeVisible()
  // The words sit somewhere inside the card, so this climbs to its root, to press the Apply of
  // this card and no other.
  const deletion = messages.getByText('Delete Task').element().closest('[data-directive]')
  const apply = page.elementLocator(deletion ?? document.body).getByRole('button', { name: 'Apply' })
  apply.element().focus()
  // The second Enter follows at once, and the count must still be 1.
  await userEvent.keyboard('{Enter}{Enter}')
  await expect.element(messages.getByText('Applied 1')).toBeVisible()
  await page.getByRole('button', { name: 'Close the window and open it again' }).click()
  await expect.element(messages.getByText('Applied 1')).toBeVisible()
})
