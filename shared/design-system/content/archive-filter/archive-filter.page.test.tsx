import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ArchiveFilter, archiveFilterFromDisclosure, toArchiveFilter } from '.'

test('it offers what it is told, with the counts that are known', async () => {
  const onValueChange = vi.fn()
  await render(
    <ArchiveFilter
      value="all"
      onValueChange={onValueChange}
      options={['archived', 'all']}
      counts={{ archived: 2250, all: Number.NaN }}
    />,
  )
  const names = page
    .getByRole('tab')
    .elements()
    .map(({ ariaLabel, textContent }) => ariaLabel ?? textContent)
  expect(names).toEqual(['Archived only 2,250', 'Active + archived'])
  await page.getByRole('tab', { name: 'Archived only 2,250' }).click()
  expect(onValueChange).toHaveBeenCalledExactlyOnceWith('archived')
})

test('only three words are filters', () => {
  expect([toArchiveFilter('archived'), toArchiveFilter('constructor'), toArchiveFilter(null, 'all')]).toEqual([
    'archived',
    'active',
    'all',
  ])
  expect([true, false].map(archiveFilterFromDisclosure)).toEqual(['all', 'active'])
})
