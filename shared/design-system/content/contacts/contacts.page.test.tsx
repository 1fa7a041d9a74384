import { Dialog, DialogContent, DialogTitle } from '@quendal/design-system/dialog'
import { pretendMouse } from '@quendal/design-system/input-mode/testing/pretend-pointer'
import type { PeekRecord } from '@quendal/design-system/peek'
import { newTabsOpenOutside } from '@quendal/kit/outbound'
import { blockedTabSlot } from '@quendal/kit/outbound/blocked-tab'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import type { ReactNode } from 'react'
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import {
  type AddressCheck,
  AddressValue,
  ContactValue,
  ContactValuesHostProvider,
  EmailValue,
  PhoneValue,
  SocialHandleValue,
  UrlValue,
  type WebSearchSnapshot,
} from '.'
import { ContactValueFrame } from './frame/contact-value-frame'

const card = page.getByRole('dialog').last()
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
const link = (name: string) => page.getByRole('link', { name, exact: true }).element().getAttribute('href')

beforeEach(() => pretendMouse())

const textOfCard = () => card.element().textContent

/** Draws the value, presses it, and answers the texts of its card. */
async function cardOf(value: ReactNode): Promise<string> {
  await render(value)
  await button(/^(?!Copy )/)
    .first()
    .click()
  await expect.element(card).toBeVisible()
  return card.element().textContent ?? ''
}

/** Lets the pointer leave, and all the time pass after which a card that is only hovered has closed. */
async function leaveForLong(element: Element) {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  element.dispatchEvent(
    new PointerEvent('pointerout', { bubbles: true, pointerType: 'mouse', relatedTarget: document.body }),
  )
  await vi.advanceTimersByTimeAsync(2000)
  vi.useRealTimers()
}

describe('what a card says', () => {
  test('a phone number', async () => {
    const texts = await cardOf(<PhoneValue phone="+1 310 555 1234" owner="Ida" />)
    for (const text of ['(310) 555-1234', 'Ida', 'E.164', '+13105551234', 'United States'])
      expect(texts).toContain(text)
    expect(link('Send a text')).toBe('sms:+13105551234')
    expect(link('Search the web')).toContain('q=310-555-1234')
    await expect.element(button('Call')).toBeVisible()
  })

  test('an incomplete value offers no way there', async () => {
    expect(await cardOf(<PhoneValue phone="12" />)).toContain('Not a complete phone number')
    await expect.element(button('Call')).not.toBeInTheDocument()
  })

  test("nor does somebody else's", async () => {
    const texts = await cardOf(<EmailValue email="ida@example.com" state="not-us" />)
    expect(texts).toContain('someone else')
    expect(page.getByRole('link').elements()).toHaveLength(1)
    await expect.element(button('Send email')).not.toBeInTheDocument()
  })

  test('an address of several lines', async () => {
    const texts = await cardOf(<AddressValue address={['1 Main St', 'Springfield', 'IL']} owner="Ida" />)
    expect(texts).toMatch(/1 Main St.*Springfield, IL.*For.*Ida/s)
  })

  test('a profile', async () => {
    const profile = await cardOf(<SocialHandleValue value="@jane" platform="github" followers={12_345} name="Jane" />)
    expect(profile).toMatch(/Jane.*@jane · GitHub.*github\.com\/jane.*12\.3k followers/s)
  })

  test('about entries stand before the actions', async () => {
    const texts = await cardOf(<UrlValue url="example.com/a" about={[{ property: 'Found in', value: 'Footer' }]} />)
    expect(texts).toMatch(/Domain.*Found in.*Actions/s)
  })
})

test('a type that is none draws nothing; without a card the value stands plain', async () => {
  const { container, rerender } = await render(<ContactValue type="fax" value="1" />)
  expect(container.innerHTML).toBe('')
  await rerender(<ContactValue type="phone" value={3_105_551_234} />)
  await expect.element(button('(310) 555-1234')).toBeVisible()
  await rerender(<ContactValue type="email" value="ida@example.com" peek={false} state="broken" />)
  await expect.element(page.getByText('· Broken link')).toBeVisible()
  expect(page.getByRole('button').elements()).toHaveLength(1)
})

describe('the card', () => {
  test('stays after a press until it is closed outright, and Escape closes nothing else', async () => {
    await render(
      <Dialog defaultOpen>
        <DialogContent>
          <DialogTitle>Contact</DialogTitle>
          <EmailValue email="ida@example.com" />
          <p style={{ marginTop: 300 }}>Elsewhere</p>
        </DialogContent>
      </Dialog>,
    )
    const owner = page.getByRole('dialog', { name: 'Contact' })
    const own = page.getByRole('dialog', { name: 'ida@example.com' })
    const value = page.getByRole('button', { name: 'ida@example.com', exact: true })
    await value.click()
    await expect.element(own).toBeVisible()
    await leaveForLong(value.element())
    await expect.element(own).toBeVisible()
    await userEvent.keyboard('{Escape}')
    await expect.element(own).not.toBeInTheDocument()
    await expect.element(owner).toBeVisible()

    await value.click()
    await expect.element(own).toBeVisible()
    await page.getByText('Elsewhere').click()
    await expect.element(own).not.toBeInTheDocument()
    await expect.element(owner).toBeVisible()

    // The pin went with the card: now only the pointer holds it.
    await value.hover()
    await expect.element(own).toBeVisible()
    await leaveForLong(value.element())
    await expect.element(own).not.toBeInTheDocument()
  })

  test('of hundreds of values is made for the one that is approached', async () => {
    const record = vi.fn((): PeekRecord => ({ kind: 'Email', id: '1', title: 'Ida' }))
    const values = Array.from({ length: 500 }, (_, index) => `Value ${index}`)
    await render(
      values.map((text) => <ContactValueFrame key={text} kind="email" copyText="" query="" {...{ text, record }} />),
    )
    expect(record).not.toHaveBeenCalled()
    await button('Value 3').click()
    await expect.poll(textOfCard).toMatch('Ida')
  })
})

describe('with a host', () => {
  test('a search shows how far it is, and closes the card before it opens', async () => {
    let snapshot: WebSearchSnapshot = { phase: 'searching', count: null }
    const listeners = new Set<() => void>()
    const tell = (next: WebSearchSnapshot) => {
      snapshot = next
      for (const listener of listeners) listener()
    }
    const prefetch = vi.fn((_: string) => ({
      get: () => snapshot,
      subscribe(listener: () => void) {
        listeners.add(listener)
        return () => listeners.delete(listener)
      },
    }))
    const search = vi.fn()
    await cardOf(
      <ContactValuesHostProvider searchWeb={search} prefetchWebSearch={prefetch}>
        <EmailValue email="ida@example.com" />
      </ContactValuesHostProvider>,
    )
    await expect.poll(textOfCard).toMatch('Searching…')
    tell({ phase: 'ready', count: 1 })
    await expect.poll(textOfCard).toMatch('1 results')
    tell({ phase: 'ready', count: 1, answer: 'A sailor' })
    await expect.poll(textOfCard).toMatch(/From the web.*Actions.*Full search results/)
    await button('Full search results').click()
    await expect.element(card).not.toBeInTheDocument()
    expect([prefetch.mock.calls, search.mock.calls]).toEqual([[['"ida@example.com"']], [['"ida@example.com"']]])
    expect(listeners.size).toBe(0)
  })

  test("an address check's answer counts only for the text and the press that asked", async () => {
    const asked: { resolve(result: AddressCheck): void; reject(error: Error): void }[] = []
    const validate = () => new Promise<AddressCheck>((resolve, reject) => asked.push({ resolve, reject }))
    const withAddress = (address: string) => (
      <ContactValuesHostProvider validateAddress={validate}>
        <AddressValue address={address} />
      </ContactValuesHostProvider>
    )
    const { rerender } = await render(withAddress('1 Main St'))
    await button('1 Main St').click()
    await button('Validate').click()
    await button('Checking…').click()
    asked[0]?.resolve({ status: 'verified' })
    asked[1]?.reject(new Error('Offline'))
    await expect.poll(textOfCard).toMatch(/Couldn't reach the address check.*Offline/)
    await button('Validate').click()
    await rerender(withAddress('2 Main St'))
    asked[2]?.resolve({ status: 'verified' })
    await expect.element(button('Validate')).toBeVisible()
    await button('Validate').click()
    asked[3]?.resolve({ status: 'partial', formatted: '2 Main Street' })
    await expect.poll(textOfCard).toMatch(/Partly matched.*2 Main Street/)
    await expect.element(button('Open in maps')).toBeVisible()
  })
})

test('the copy button says so for a moment, and keeps the press to itself', async () => {
  recordToasts()
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  const pressed = vi.fn()
  await render(
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: stands for a row.
    <div onClick={pressed}>
      <AddressValue address={'1 Main St\nSpringfield'} />
    </div>,
  )
  const copy = button('Copy address')
  await copy.click()
  await expect.element(copy).toHaveAttribute('title', 'Copied')
  await expect.element(copy).toHaveAttribute('title', 'Copy address')
  expect([write.mock.calls, pressed.mock.calls]).toEqual([[['1 Main St\nSpringfield']], []])
})

test('a copied sentence with a value in it stays one line', async () => {
  const { container } = await render(
    <p>
      Write to <EmailValue email="ada@northwind.example" /> or call <PhoneValue phone="+1 310 555 1234" peek={false} />{' '}
      today.
    </p>,
  )
  getSelection()?.selectAllChildren(container)
  expect(getSelection()?.toString().trim()).toBe('Write to ada@northwind.example or call (310) 555-1234 today.')
})

test('in a window of the application, where nothing calls, a phone number is copied', async () => {
  const tabs = { ...blockedTabSlot() }
  onTestFinished(() => void Object.assign(blockedTabSlot(), { openOutside: undefined, ...tabs }))
  newTabsOpenOutside()
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  await cardOf(<PhoneValue phone="+1 310 555 1234" />)
  expect([button('Call').query(), page.getByRole('link', { name: 'Send a text' }).query()]).toEqual([null, null])
  await button('Copy').first().click()
  expect(writeText).toHaveBeenCalledWith('+13105551234')
})
