import { useFollowEnd } from '@quendal/design-system/use-follow-end'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { IDLE_JOB } from '../../jobs/job-state'
import { AppletFrame } from '../frame/applet-frame'
import { pretendHost } from '../testing/pretend-host'
import type { ConversationTurn } from './conversation-turn'
import { ConversationTurns } from './conversation-turns'

const turns = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, at): ConversationTurn => {
    const id = `Message ${from + at}`
    return { id, userInput: id, run: { ...IDLE_JOB, status: 'done', text: 'An answer' } }
  })

function Talk() {
  const [shown, setShown] = useState(() => turns(20, 40))
  async function showEarlier() {
    setShown((before) => [...turns(0, 20), ...before])
    return { ok: true, data: null } as const
  }
  return (
    <div ref={useFollowEnd()} data-testid="box" style={{ height: 300, overflowY: 'auto' }}>
      <div>
        <ConversationTurns conversation={{ turns: shown, hasEarlier: true, showEarlier }} />
      </div>
    </div>
  )
}

test('what was in view stays there when earlier messages come on top of it', async () => {
  await render(
    <AppletFrame host={pretendHost().channel}>
      <Talk />
    </AppletFrame>,
  )
  const box = page.getByTestId('box').element()
  await expect.poll(() => box.scrollTop).toBeGreaterThan(0)
  const scrolled = new Promise((heard) => box.addEventListener('scroll', heard, { once: true }))
  box.scrollTop = 0
  await scrolled
  const first = page.getByText('Message 20', { exact: true })
  const topOfFirst = () => first.element().getBoundingClientRect().top
  const before = topOfFirst()
  await page.getByRole('button', { name: 'Show earlier messages' }).click()
  await expect.element(page.getByText('Message 0', { exact: true })).toBeInTheDocument()
  // Two frames later, all who keep the place have done so.
  await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)))
  expect(topOfFirst()).toBe(before)
})

test("a person's message reads in the direction of its own letters", async () => {
  const turn: ConversationTurn = { id: 'a', userInput: 'أرسل فاتورة Hillside Hotel رقم INV-117!', run: IDLE_JOB }
  await render(
    <AppletFrame host={pretendHost().channel}>
      <ConversationTurns conversation={{ turns: [turn] }} />
    </AppletFrame>,
  )
  await expect.element(page.getByText(turn.userInput)).toHaveStyle({ direction: 'rtl' })
})

test.for(['03-1234567', '+20 100 123 4567', '-1,234.50'])(
  '%s reads from the left within an Arabic message',
  async (number) => {
    const turn: ConversationTurn = { id: 'a', userInput: `اتصل بأحمد ${number} غداً`, run: IDLE_JOB }
    await render(
      <AppletFrame host={pretendHost().channel}>
        <ConversationTurns conversation={{ turns: [turn] }} />
      </AppletFrame>,
    )
    const text = page.getByText('اتصل', { exact: false }).element().firstChild as Text
    const start = text.data.indexOf(number)
    const signs = Array.from(number, (sign, place) => {
      const range = new Range()
      range.setStart(text, start + place)
      range.setEnd(text, start + place + 1)
      return { sign, left: range.getBoundingClientRect().left }
    })
    const seen = signs.toSorted((one, other) => one.left - other.left).map(({ sign }) => sign)
    expect(seen.join('')).toBe(number)
  },
)
