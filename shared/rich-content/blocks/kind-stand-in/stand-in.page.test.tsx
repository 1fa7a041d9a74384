import { heardConsole } from '@quendal/kit/testing/console'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { KindStandIn, KindStandInOptionsContext, standInKindOf } from './'

beforeEach(freshHost)
afterEach(() => void vi.restoreAllMocks())

const step = { text: 'Wash the kale' }
const RECIPE = { __kind: 'cooking_recipe', name: ' Caldo verde ', first: step, again: step }

test('the card names the record, copies it whole, and shows its data; the kind is reported once', async () => {
  const { warn } = heardConsole()
  const copied: string[] = []
  vi.spyOn(navigator.clipboard, 'writeText').mockImplementation(async (text) => void copied.push(text))
  await render(
    <>
      <KindStandIn kind="cooking_recipe" value={[RECIPE]} />
      <KindStandIn kind="cooking_recipe" value={null} />
    </>,
  )
  const [card] = page.getByText('Caldo verde').elements()
  await expect.element(card as HTMLElement).toHaveTextContent('Caldo verde')
  await page.getByRole('button', { name: 'Copy record' }).first().click()
  await expect.element(page.getByRole('button', { name: 'Copied' })).toBeVisible()
  expect(JSON.parse(copied[0] ?? '')).toEqual([RECIPE])

  await page.getByRole('button', { name: 'Show data' }).first().click()
  await expect.element(page.getByText(/"again": \{/)).toBeVisible()
  await expect.element(page.getByRole('button', { name: 'Hide data' })).toHaveAttribute('aria-expanded', 'true')
  expect(warn).toEqual([expect.stringContaining('No renderer for the "cooking_recipe" kind')])
})

test('an embedding that knows the record’s address leads there', async () => {
  heardConsole()
  registerKindHost({
    appName: 'Harbor Desk',
    webRecordUrl: ({ conversationId }) => `https://harbor.example/chat/${conversationId}`,
  })
  await render(
    <KindStandInOptionsContext value={{ conversationId: 'c1' }}>
      <KindStandIn kind="quiz__set-" value={{}} />
    </KindStandInOptionsContext>,
  )
  await expect.element(page.getByText("Quiz set can't be shown in Harbor Desk yet.")).toBeVisible()
  await expect
    .element(page.getByRole('link', { name: 'Open on the web' }))
    .toHaveAttribute('href', 'https://harbor.example/chat/c1')
  expect(page.getByRole('button', { name: 'Copy record' }).elements()).toEqual([])
})

test('the kind to name', () => {
  expect([
    standInKindOf({ __kind: 'quiz' }, 'chart'),
    standInKindOf([{ __kind: 'quiz' }]),
    standInKindOf({ __kind: '' }),
    standInKindOf('quiz'),
  ]).toEqual(['chart', 'quiz', null, null])
})
