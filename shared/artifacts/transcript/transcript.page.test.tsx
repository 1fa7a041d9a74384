/*
 * Renders a transcript artifact in a real browser page and works it through its buttons, slider,
 * search box and context menu, checking the rows that come out. Before each test a host is
 * registered whose table callback is a spy and whose menu writes its props into the page. The
 * helpers find rows by position, so after a split, merge or deletion the same number may mean
 * another segment. Changes appear only after a render, which is why most checks poll.
 */
import { ConfirmDialogHost } from '@quendal/design-system/dialog-hosts'
import { doublePress } from '@quendal/design-system/layers/testing/hands'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import type { ReactNode } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import TranscriptArtifact from '.'

/**
 * Ann's first segment has two sentences so that it can be split between them, and "(blue)" stands
 * in the first and third segments for the search to find.
 */
const MEETING = '# Meeting\n[0:05] Ann: Is the (blue) rope here? Yes.\n[0:09] Ben: It is.\n[0:12] Ann: Good (blue).'

const openSaveToTable = vi.fn()

// The spy is shared by the tests of this file and one of them compares its whole list of calls, so
// earlier calls have to be cleared.
beforeEach(() => {
  freshHost()
  openSaveToTable.mockClear()
  registerKindHost({
    unifiedBlocks: true,
    useOpenSaveToTable: () => openSaveToTable,
    app: {
      // Puts what the menu is given into an attribute as JSON, where a test can read it without
      // opening a menu. Functions inside the sections are dropped by JSON.stringify.
      NonEditableContextMenu: ({ extraSections, contextData, children }) => (
        <div data-menu={JSON.stringify({ extraSections, contextData })}>{children as ReactNode}</div>
      ),
    },
  })
})

const button = (name: string) => page.getByRole('button', { name })
const rows = () => page.getByRole('listitem').elements()
/**
 * Gives undefined for a row that isn't there yet, so a poll goes on waiting where a missing row
 * would otherwise throw.
 */
const textOf = (row: number) => rows()[row]?.querySelector('p')?.textContent
const inRow = (row: number, name: string) => page.getByRole('listitem').nth(row).getByRole('button', { name })

test('segments are edited, split, merged and deleted, and saved as they then are', async () => {
  await render(
    <>
      <TranscriptArtifact raw={MEETING} />
      <ConfirmDialogHost />
    </>,
  )
  await expect.poll(() => rows().length).toBe(3)
  // Ben's name is taken off this segment, so the "Ann" of the merged segment at the end can only
  // come from the part split off the first one.
  await inRow(1, 'Edit segment').click()
  await page.getByRole('textbox', { name: 'Speaker (optional)' }).clear()
  await page.getByRole('textbox', { name: 'Segment Text' }).fill('It came.')
  await button('Save Changes').click()
  await expect.poll(() => textOf(1)).toBe('It came.')

  await inRow(0, 'Split Segment').click()
  const slider = page.getByRole('slider', { name: 'Split position' })
  await expect.element(slider).toBeVisible()
  // Arrow keys go to the focused element, so the slider needs the focus before the key is pressed.
  slider.element().focus()
  await userEvent.keyboard('{ArrowRight}')
  // "Is the (blue) rope here?" is 24 characters long, so the cut falls right behind the question
  // mark. The blank that follows it ends up in neither part.
  await expect.element(page.getByText('Split Position: 24 characters')).toBeVisible()
  await button('Split').click()
  await expect.poll(() => [textOf(0), textOf(1)]).toEqual(['Is the (blue) rope here?', 'Yes.'])

  await inRow(1, 'Merge with Next').click()
  await expect.poll(() => textOf(1)).toBe('Yes. It came.')
  // Four rows became three with the merge, so row 2 is the last and has nothing to merge with.
  await expect.element(inRow(2, 'Merge with Next')).toBeDisabled()
  await inRow(2, 'Delete Segment').click()
  await button('Delete').click()
  await expect.poll(() => rows().length).toBe(2)
  await expect.element(page.getByText('3 Segments')).toBeVisible()

  await button('Save to table').click()
  // The calls must match in number, and so must the two segments, but toMatchObject lets the
  // objects carry further fields.
  expect(openSaveToTable.mock.calls).toMatchObject([
    [{ title: 'Meeting', value: [{ text: 'Is the (blue) rope here?' }, { text: 'Yes. It came.', speaker: 'Ann' }] }],
  ])
})

test('a double press on "Merge with Next" merges one segment, and leaves the others with whoever said them', async () => {
  await render(<TranscriptArtifact raw={MEETING} />)
  await doublePress(inRow(0, 'Merge with Next'))
  // Waits for any merge, not for exactly two rows: had both presses merged, one row would be left
  // and the comparison of texts below would show it.
  await expect.poll(() => rows().length).toBeLessThan(3)
  expect([textOf(0), textOf(1)]).toEqual(['Is the (blue) rope here? Yes. It is.', 'Good (blue).'])
})

test('what was changed between two equal changes stays', async () => {
  await render(<TranscriptArtifact raw={'[0:05] One.\n[0:09] Two.'} />)
  await inRow(0, 'Merge with Next').click()
  await expect.poll(() => textOf(0)).toBe('One. Two.')
  await inRow(0, 'Split Segment').click()
  // The slider is left where it starts, and the test expects that position to part "One." from
  // "Two.".
  await button('Split').click()
  await expect.poll(() => textOf(1)).toBe('Two.')
  await inRow(1, 'Edit segment').click()
  await page.getByRole('textbox', { name: 'Segment Text' }).fill('Three.')
  await button('Save Changes').click()
  await expect.poll(() => textOf(1)).toBe('Three.')
  // This merge equals the first one. Changes are replayed in order on the segments as read, so if
  // it took the place of the first, the split and the edit would be replayed without the merge
  // they build on.
  await inRow(0, 'Merge with Next').click()
  await expect.poll(() => textOf(0)).toBe('One. Three.')
})

test('a search walks through its matches and marks them', async () => {
  const { container } = await render(<TranscriptArtifact raw={MEETING} />)
  // Differs in case from the text and has brackets, which must be found as characters: read as a
  // pattern, they would be a group and the marks would hold "blue" without them.
  await page.getByRole('searchbox').fill('(BLUE)')
  await expect.element(page.getByText('1/2')).toBeVisible()
  const marked = () => [...container.querySelectorAll('mark')].map(({ textContent }) => textContent)
  expect(marked()).toEqual(['(blue)', '(blue)'])
  // Going back from the first match leads round to the last, and going on from the last leads to
  // the first again.
  await button('Previous match').click()
  await expect.element(page.getByText('2/2')).toBeVisible()
  await button('Next match').click()
  await expect.element(page.getByText('1/2')).toBeVisible()
  await page.getByRole('searchbox').fill('  ')
  await expect.element(page.getByText('0/0')).toBeVisible()
  expect(marked()).toEqual([])
})

test('of thousands of segments those in view are drawn, in one menu, which is about the pressed one', async () => {
  // The times start over after 60 segments, so segments 2 and 62 have the same one and a time
  // alone doesn't identify a segment.
  const text = Array.from({ length: 5000 }, (_, place) => `[0:${place % 60}] Segment ${place}`).join('\n')
  const { container } = await render(<TranscriptArtifact raw={text} />)
  await expect.element(page.getByText('5000 Segments')).toBeVisible()
  await expect.poll(() => rows().length).toBeGreaterThan(3)
  expect(rows().length).toBeLessThan(40)
  expect(container.querySelectorAll('[data-menu]')).toHaveLength(1)
  // The event is sent from the paragraph and has to bubble to reach a listener further up. Row 2
  // exists by now, since more than three rows were waited for.
  rows()[2]
    ?.querySelector('p')
    ?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }))
  const menu = () => container.querySelector<HTMLElement>('[data-menu]')?.dataset.menu ?? ''
  await expect.poll(menu).toContain('"content":"Segment 2"')
  expect(menu()).toMatch(
    /segment-edit.*segment-split.*segment-merge.*segment-copy.*segment-timestamp-link.*segment-delete/,
  )
  // This segment is far outside the rows drawn so far, so it can appear only if the search brings
  // the list to its match.
  await page.getByRole('searchbox').fill('Segment 4321')
  await expect.poll(() => rows().map((row) => row.querySelector('p')?.textContent)).toContain('Segment 4321')
})
