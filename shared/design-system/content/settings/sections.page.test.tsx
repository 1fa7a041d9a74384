// The sections of a page: its rows of settings, and what it shows while it is empty.

import {
  EmptySection,
  EmptySections,
  EmptyState,
  EmptyStateCard,
  RegionSkeleton,
} from '@quendal/design-system/empty-state'
import { CheckGlyph } from '@quendal/icons/glyphs'
import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { type ReactNode, StrictMode, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { OnOffMark, PromoBanner, RowGroup, SettingAddRow, SettingItemRow, SettingNavRow, SettingRow } from '.'

/**
 * Matches the whole name, so that a short one such as 'C' does not also find a button with a
 * longer name that contains it.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
/**
 * Gives the texts in document order, so a comparison with a list checks the count and the order
 * too.
 */
const textsOf = (selector: string) => [...document.querySelectorAll(selector)].map(({ textContent }) => textContent)

test('rows show the number 0 but not the empty text, and marks and banners have names', async () => {
  await render(
    <RowGroup title="General">
      <SettingRow label="Seats">{0}</SettingRow>
      <SettingRow label="Nothing">{''}</SettingRow>
      <SettingNavRow label="Errors" value={0} />
      <SettingNavRow label="Plan" value="" />
      <OnOffMark on={false} label="Backups" tone="constructor" />
      <PromoBanner eyebrow={<i>New</i>} title="Automations" />
    </RowGroup>,
  )
  // Each list has a single entry: 0 is drawn although it is falsy, while the rows given an empty
  // string have no such element at all.
  expect([textsOf('[data-orvek-row-actions]'), textsOf('.orvek-control-setting-value')]).toEqual([['0'], ['0']])
  // The tone "constructor" is a name that plain objects inherit, so a careless lookup by tone
  // would find a function there. The mark still has to come out with its label and its state.
  await expect.element(page.getByRole('img', { name: 'Backups: No' })).toBeVisible()
  await expect.element(page.getByRole('region', { name: 'Featured' })).toBeVisible()
})

test('a removed row hands the keyboard to the next, then to the one before, then to what is left', async () => {
  function Members() {
    const [names, setNames] = useState(['A', 'B', 'C'])
    return (
      <RowGroup>
        {names.map((name) => (
          <SettingItemRow
            key={name}
            label={name}
            removeLabel={`Remove ${name}`}
            onRemove={() => setNames(names.filter((other) => other !== name))}
          />
        ))}
        <SettingAddRow label="Add" />
      </RowGroup>
    )
  }
  await render(<Members />)
  // The first focus is set by hand; from here on the component has to move it by itself.
  button('Remove B').element().focus()
  // Enter presses whatever holds the focus, so each round depends on the one before. From A, B, C
  // the row B goes and C takes over, then C goes and A is the one before, then A goes and the add
  // row is left. If a removal lost the focus, the next Enter would remove nothing.
  for (const heir of ['Remove C', 'Remove A', 'Add']) {
    await userEvent.keyboard('{Enter}')
    await expect.element(button(heir)).toHaveFocus()
  }
})

test('empty sections gather in the order of the page, whichever was empty first', async () => {
  // The arguments name the sections that are empty; the others render nothing. StrictMode mounts
  // twice in development, so a section that signs in without signing out again would show up as a
  // double row.
  const sections = (...empty: string[]) => (
    <StrictMode>
      <EmptySections title="Not started">
        {['Files', 'Numbers'].map((title) => empty.includes(title) && <EmptySection key={title} title={title} />)}
      </EmptySections>
    </StrictMode>
  )
  // Numbers is empty first and Files joins later, so a list kept in the order of arrival would
  // read Numbers, Files.
  const { rerender } = await render(sections('Numbers'))
  await rerender(sections('Numbers', 'Files'))
  expect(textsOf('[data-empty-sections] [data-row]')).toEqual(['Files', 'Numbers'])
  await expect.element(page.getByText('Not started')).toBeVisible()
  await rerender(sections())
  // The shared title must go with the last empty section.
  await expect.element(page.getByText('Not started')).not.toBeVisible()
})

test('a front door offers three doors at most; the small forms leave out what has no room', async () => {
  const onPress = vi.fn()
  // Four doors, one more than may be drawn, and each reports its own title when pressed.
  const doors = [...'ABCD'].map((title) => ({ title, icon: CheckGlyph, onPress: () => onPress(title) }))
  await render(
    <>
      <EmptyStateCard frontDoor title="Tables" hint="Rows of records." buttonText="New" doors={doors} />
      <EmptyStateCard size="card" title="Numbers" description="Unseen" doors={doors} />
      <EmptyState compact title="None" line="Unseen" action="Unseen" />
      <EmptyStateCard form="invitation" title="Site" art="constructor" points={doors} />
      <RegionSkeleton shape="cards" caption="Reading" />
    </>,
  )
  await button('C').click()
  expect(onPress.mock.calls).toEqual([['C']])
  // Four were given and three are drawn. The tiles all belong to the front door: had the card of
  // size "card" drawn its doors as well, the first list would be longer.
  expect([textsOf('[data-orvek-tile]'), textsOf('[data-invitation-points] li')]).toEqual([[...'ABC'], [...'ABC']])
  // The word was given as a description, a line and an action to the two small forms, so a single
  // leak of these fails here.
  expect(document.body.textContent).not.toContain('Unseen')
  await expect.element(button('About Tables')).toBeVisible()
  expect(page.getByRole('group', { name: 'Reading' }).element().children).toHaveLength(3)
})

// Each case draws a control named Plan around the same handler, so one body can check both.
test.for<[string, (open: () => unknown) => ReactNode]>([
  ['a row that opens a page', (open) => <SettingNavRow label="Plan" onClick={open} />],
  [
    'the door of an empty page',
    (open) => <EmptyStateCard frontDoor title="Plans" doors={[{ title: 'Plan', icon: CheckGlyph, onPress: open }]} />,
  ],
])('%s runs once for two presses, shows that it works, and tells its failure', async ([, draw]) => {
  heardConsole()
  const toasts = recordToasts()
  // The work stays pending until the test rejects it, so the busy state can be seen without a race
  // against a timer.
  const work = Promise.withResolvers()
  const open = vi.fn(() => work.promise)
  await render(draw(open))
  // The second click comes while the promise of the first is still pending, and has to be ignored.
  await button('Plan').dblClick()
  expect(open).toHaveBeenCalledOnce()
  await expect.element(button('Plan')).toHaveAttribute('aria-busy', 'true')
  work.reject(new Error('The plan is locked.'))
  // The button shows it for a moment only, and the notice may take longer to load.
  await expect.poll(() => document.querySelector('[data-action-glyph=failed]')).not.toBeNull()
  // The message of the rejected error becomes the description under a general title.
  await expect.poll(() => toasts).toEqual([['error', "That didn't go through", { description: 'The plan is locked.' }]])
})
