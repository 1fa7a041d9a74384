import type { Proposal } from '@quendal/design-system/deck-rules/records'
import { boxOf, button, doublePress, named, sendKey } from '@quendal/design-system/layers/testing/hands'
import { resizePage } from '@quendal/testing/page-size'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { AnswerDeck, useAnswerDeckSource } from '.'
import { cards, showDeck } from './testing/show-deck'

const layer = () => document.querySelector<HTMLElement>('.orvek-sd-layer[data-sd-item]')
const shownCard = () => layer()?.dataset.sdItem
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

test('a question before an answer takes its words, and the click that asked does not confirm it', async () => {
  const remove = {
    id: 'remove',
    label: 'Remove',
    edge: 'right',
    words: 'required',
    confirm: [{ title: 'Remove it?', tone: 'danger', confirmLabel: 'Remove for good', words: true }],
  } as const
  const { host } = await showDeck({ answers: [remove] })
  await button('Remove').dblClick()
  await expect.element(button('Cancel')).toHaveFocus()
  await button('Remove for good').click()
  await expect.element(page.getByText('Add your words first.')).toBeVisible()
  await page.getByRole('textbox').fill('Twice in the list')
  await button('Remove for good').click()
  await expect
    .poll(() => host.held.get('c1'))
    .toMatchObject({ answer: 'remove', detail: { words: 'Twice in the list' } })
})

test('a double press opens the help, and a press beside it closes it and answers nothing', async () => {
  const { host } = await showDeck()
  await doublePress(button('Help'))
  const help = named('dialog', 'Help')
  await expect.element(help).toBeVisible()
  const [yes, around] = [boxOf(button('Yes')), boxOf(page.getByTestId('swipe-deck-help'))]
  const [x, y] = [
    yes.x + yes.width / 2 - around.x - around.width / 2,
    yes.y + yes.height / 2 - around.y - around.height / 2,
  ]
  await userEvent.click(page.getByTestId('swipe-deck-help'), { x: Math.round(x), y: Math.round(y) })
  await expect.element(help).not.toBeInTheDocument()
  expect(host.calls).toEqual([])
})

test('the Enter that ends a composition sends no half word', async () => {
  const { host } = await showDeck({
    answers: [{ id: 'say', label: 'Say', edge: 'right', words: 'required', wordsKind: 'secret' }],
  })
  await button('Say').click()
  await userEvent.keyboard('ka')
  sendKey({ key: 'Enter', keyCode: 229 })
  expect(host.calls).toEqual([])
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => host.held.get('c1')?.detail?.words).toBe('ka')
  expect(document.body.textContent).not.toContain('ka')
})

test('more answers than edges and options of an answer are picked from a list', async () => {
  const options = ['Red', 'Green', 'Ilık'].map((label) => ({ id: label.toLowerCase(), label }))
  const answers = [
    { id: 'paint', label: 'Paint', edge: 'right', options },
    ...['a', 'b', 'c', 'd', 'e'].map((id) => ({ id, label: `Answer ${id}` })),
  ]
  const { host } = await showDeck({ answers })
  layer()?.focus()
  await userEvent.keyboard('{ArrowRight}')
  await expect.element(named('listbox', 'Paint')).toHaveFocus()
  await userEvent.keyboard('ı{Enter}')
  await expect.poll(() => host.held.get('c1')?.detail?.option).toBe('ilık')
  await expect.poll(shownCard).toBe('c2')
  await userEvent.keyboard('m')
  await expect.element(page.getByTestId('swipe-deck-chooser')).toBeVisible()
  await userEvent.keyboard('{ArrowUp}{Enter}')
  await expect.poll(() => host.held.get('c2')).toMatchObject({ answer: 'paint', detail: { option: 'ilık' } })
})

test("time's up answers each card once, with the words typed so far", async () => {
  const { host } = await showDeck({
    answers: [{ id: 'say', label: 'Say', edge: 'right', words: 'required' }],
    timeLimit: { seconds: 1, answer: 'late' },
    proposals: cards(2),
    fate: () => 'refused',
  })
  await button('Say').click()
  await userEvent.keyboard('Half a')
  await expect.poll(() => host.calls).toContain('answer late c1 refused')
  await expect.element(button('Try again')).toBeVisible()
  await pause(1500)
  expect(host.calls.filter((call) => call.includes('late c1'))).toHaveLength(1)
})

test.for([
  ['scrolled away', '-2000px', true],
  ['behind another window', '', false],
] as const)('the time of a card rests while the deck is %s', async ([, marginTop, isInFront]) => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] })
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(true)
  onTestFinished(() => {
    vi.useRealTimers()
    hasFocus.mockRestore()
  })
  const { host, screen } = await showDeck({ timeLimit: { seconds: 5, answer: 'late' } })
  vi.advanceTimersByTime(4000)
  screen.container.style.marginTop = marginTop
  hasFocus.mockReturnValue(isInFront)
  vi.advanceTimersByTime(60_000)
  screen.container.style.marginTop = ''
  hasFocus.mockReturnValue(true)
  await button('Yes').click()
  await expect.poll(() => host.calls).toEqual(['answer yes c1 taken'])
})

test('later cards come round, and the end comes when they are answered', async () => {
  const onDone = vi.fn()
  const { host } = await showDeck({ proposals: cards(2), onDone })
  layer()?.focus()
  for (const [key, next] of [
    ['l', 'c2'],
    ['y', 'c1'],
    ['l', 'c1'],
  ] as const) {
    const before = host.calls.length
    await userEvent.keyboard(key)
    await expect.poll(() => host.calls.length).toBe(before + 1)
    await expect.poll(shownCard).toBe(next)
    await expect.poll(() => layer()?.style.transform).toBe('')
  }
  expect(onDone).not.toHaveBeenCalled()
  await userEvent.keyboard('n')
  await expect.element(named('heading', 'All done')).toBeVisible()
  await expect.poll(() => onDone.mock.calls.length).toBe(1)
  expect([...host.held.keys()].toSorted()).toEqual(['c1', 'c2'])
  await userEvent.keyboard('z')
  await expect.poll(shownCard).toBe('c1')
})

test('a round of the missed cards asks no skipped one', async () => {
  const answers = ['Oslo', 'Bergen'].map((label) => ({ id: label, label }))
  const onRound = vi.fn()
  await showDeck({
    look: 'quiz',
    proposals: cards(2, { answers, correct: 'Oslo' }),
    answers: [{ id: 'skip', label: 'Skip', later: true }],
    retake: { onRound },
  })
  await button('Skip').click()
  await expect.poll(shownCard).toBe('c2')
  await button('Bergen').click()
  await button('Next').click()
  await button('Retake 1 missed').click()
  await expect.poll(shownCard).toBe('c2')
  await button('Oslo').click()
  await button('Next').click()
  await expect.element(named('heading', '1 / 2')).toBeVisible()
  expect(onRound.mock.calls).toEqual([['missed']])
})

test('where every edge has an answer, leaving the words files them without one', async () => {
  const marked: unknown[] = []
  await showDeck({
    look: 'tag',
    proposals: [{ id: 'c1', title: 'Review', value: 'Cold soup' }],
    source: {
      mark: (_, parts) => void marked.push(parts),
      category: () => undefined,
      categories: { Food: { name: 'Food', answer: null } },
    },
  })
  layer()?.focus()
  await userEvent.keyboard('{Enter}')
  const words = named('dialog', 'This part')
  await words.getByRole('button', { name: 'Food' }).click()
  await expect.element(words.getByRole('button', { name: 'Other' })).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => marked).toEqual([[{ start: 0, end: 0, categories: ['Food'], suggested: null, answer: null }]])
})

test('a double click on a word marks it: its first click opens nothing that would take the second', async () => {
  await showDeck({ look: 'tag', source: { mark: () => undefined } })
  const word = page.getByText('Question', { exact: true }).element()
  const isCovered = () => document.querySelector('[data-testid="swipe-deck-details-panel"]') !== null
  word.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
  await new Promise(requestAnimationFrame)
  expect(isCovered()).toBe(false)
  word.dispatchEvent(new MouseEvent('dblclick', { bubbles: true, detail: 2 }))
  await expect.element(named('dialog', 'This part')).toBeVisible()
  await pause(500)
  expect(isCovered()).toBe(false)
})

test('in a page from right to left, each answer stands on the side to which it is swiped', async () => {
  document.documentElement.dir = 'rtl'
  onTestFinished(() => document.documentElement.removeAttribute('dir'))
  await showDeck()
  const leftOf = (name: string) => button(name).element().getBoundingClientRect().left
  expect(leftOf('No')).toBeLessThan(leftOf('Yes'))
})

test('a demonstration runs once, and a press ends it and counts', async () => {
  localStorage.clear()
  onTestFinished(() => localStorage.clear())
  const { host, screen } = await showDeck({ tour: true })
  const deck = () => document.querySelector('.orvek-sd')
  await expect.poll(() => deck()?.hasAttribute('data-demo')).toBe(true)
  await button('Yes').click()
  await expect.poll(() => host.held.size).toBe(1)
  expect(deck()?.hasAttribute('data-demo')).toBe(false)
  await screen.unmount()
  await showDeck({ tour: true })
  await pause(700)
  expect(deck()?.hasAttribute('data-demo')).toBe(false)
})

test("a host's rows keep their cards and their place, and are answered through the newest row", async () => {
  localStorage.clear()
  onTestFinished(() => localStorage.clear())
  interface Row {
    readonly id: number
    readonly done?: string
  }
  const map = vi.fn(({ id }: Row): Proposal => ({ id: `r${id}`, title: '', value: `Row ${id}` }))
  const given: unknown[] = []
  function Page({ rows }: { rows: readonly Row[] }) {
    const source = useAnswerDeckSource({
      rows,
      map,
      answeredOf: ({ done }) => done,
      answer: (row, answer) => void given.push([row, answer]),
      takeBack: () => undefined,
      resumeKey: 'rows',
    })
    return <AnswerDeck look="confirm" place="inline" source={source} />
  }
  const [first, second, third] = [{ id: 1 }, { id: 2 }, { id: 3 }]
  const screen = await render(<Page rows={[first, second, third]} />)
  await button('Yes').click()
  await expect.poll(shownCard).toBe('r2')
  const answered = { id: 1, done: 'yes' }
  await screen.rerender(<Page rows={[answered, second, third]} />)
  expect(map.mock.calls.map(([row]) => row)).toEqual([first, second, third, answered])
  expect(given).toEqual([[first, 'yes']])
  await expect.poll(() => localStorage.getItem('orvek.answer-deck.resume.rows')).toBe('r2')
  await screen.unmount()
  await render(<Page rows={[first, second, third]} />)
  expect(shownCard()).toBe('r2')
})

test('a study deck without grades tells so in its own place', async () => {
  await showDeck({ look: 'study', answers: [{ id: 'later', label: 'Later', later: true }] })
  const text = 'A study source names its grades (worst first), or none for Again / Good.'
  await expect.element(page.getByText(text)).toBeVisible()
})

test('a text of 500 characters without a space leaves every answer in reach, also at 320 px', async () => {
  await resizePage(320, 600)
  await showDeck({ proposals: [{ id: 'long', title: 'مرحبا', value: 'x'.repeat(500) }], place: 'page' })
  for (const name of ['Yes', 'No', 'Later']) {
    const { left, right, top, bottom } = button(name).element().getBoundingClientRect()
    expect([left >= 0, right <= 320, top >= 0, bottom <= 600], name).toEqual([true, true, true, true])
  }
  expect(document.documentElement.scrollWidth).toBe(320)
})
