import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { heardConsole } from '@quendal/kit/testing/console'
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { button, show } from '../../testing/in-page'
import { KitTip } from '../tips'
import { KitBanner } from './banner'
import { KitNotices } from './stack'
import type { BannerTone } from './tones'

const banners = () => [...document.querySelectorAll('[data-slot=banner-text]')].map(({ textContent }) => textContent)
const isStackShown = () => document.querySelector('[data-slot=notices]')?.checkVisibility()

beforeAll(KitTip.preload)
afterEach(() => void vi.restoreAllMocks())

test('banners that say the same are one with a count, also across nested stacks, and go together', async () => {
  const onDismiss = vi.fn()
  const onHeight = vi.fn()
  const offline = <KitBanner tone="danger" title="Offline" onDismiss={onDismiss} />
  const stack = (shown: boolean) => (
    <KitNotices placement="flow" onHeight={onHeight}>
      {shown && offline}
      {shown && offline}
      <KitNotices>{shown && offline}</KitNotices>
    </KitNotices>
  )
  const { rerender } = await show(stack(true))
  await expect.poll(banners).toEqual(['Offline×3'])
  await expect.poll(() => onHeight.mock.lastCall?.[0]).toBeGreaterThanOrEqual(40)

  await button('Dismiss').click()
  await expect.poll(banners).toEqual([])
  expect({
    onDismiss: onDismiss.mock.calls.length,
    onHeight: onHeight.mock.lastCall,
    stackShown: isStackShown(),
  }).toEqual({ onDismiss: 3, onHeight: [0], stackShown: false })

  await rerender(stack(false))
  await rerender(stack(true))
  await expect.poll(banners).toEqual(['Offline×3'])
})

test('the oldest fold away until they are asked for, and fold again once the stack was empty', async () => {
  const stack = (titles: string) => (
    <KitNotices>
      {[...titles].map((title) => (
        <KitBanner key={title} title={title} />
      ))}
    </KitNotices>
  )
  const { rerender } = await show(stack('abcde'))
  await expect.poll(banners).toEqual([...'cde'])
  await button('2 more').click()
  await expect.poll(banners).toEqual([...'abcde'])
  await rerender(stack(''))
  expect(isStackShown()).toBeUndefined()
  await rerender(stack('wxyz'))
  await expect.poll(banners).toEqual([...'xyz'])
})

test('a stack without a live banner shows while there is something else in it to see', async () => {
  const stack = (hidden: boolean) => (
    <KitNotices>
      <p hidden={hidden}>Why</p>
    </KitNotices>
  )
  const { rerender } = await show(stack(false))
  expect(isStackShown()).toBe(true)
  await rerender(stack(true))
  expect(isStackShown()).toBe(false)
})

test('a lone banner stays dismissed until it says something else', async () => {
  const { rerender } = await show(<KitBanner title="One" />)
  await button('Dismiss').click()
  await rerender(<KitBanner title="One" count={2} />)
  expect(banners()).toEqual([])
  await rerender(<KitBanner title="One" tone="warning" count={2} />)
  expect(banners()).toEqual(['One×2'])
})

test('raw errors become sentences, and a tone that is none counts as neutral', async () => {
  const raw = 'duplicate key value violates unique constraint "notes_pkey"'
  await show(
    <>
      <KitBanner tone={'constructor' as BannerTone} message={raw} />
      <KitNotices>
        <KitBanner message="Failed to fetch" />
      </KitNotices>
    </>,
  )
  await expect
    .poll(banners)
    .toEqual([peopleErrorSentence(raw), peopleErrorSentence('Failed to fetch', null, { card: true })])
  expect(banners().join()).not.toMatch(/duplicate key|Failed to fetch/)
  expect(document.querySelector('[data-slot=banner]')).toHaveAttribute('data-tone', 'neutral')
})

test('only a copy that succeeded reads "Copied"', async () => {
  const heard = heardConsole()
  const write = vi
    .spyOn(navigator.clipboard, 'writeText')
    .mockRejectedValueOnce(new Error('refused'))
    .mockResolvedValue()
  vi.spyOn(document, 'execCommand').mockReturnValue(false)
  await show(<KitBanner title="Failed" detail="code 7" />)
  await button('Copy details').click()
  await expect.poll(() => heard.error).toEqual(['Failed to copy text'])
  await button('Copy details').click()
  await expect.element(button('Copied')).toBeVisible()
  expect(write).toHaveBeenLastCalledWith('code 7')
})
