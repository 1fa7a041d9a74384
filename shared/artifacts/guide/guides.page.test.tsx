/*
 * Checks the guides, such as recipes, checklists and comparisons, in a real browser through the
 * stage view that draws them by canvas type. A test draws a guide from its source, works it by
 * pointer or keyboard, and compares both the page and the state that the host has stored. The
 * store is replaced before each test, but outlives a view within one, so a test can unmount a
 * guide and find its state again, or write to the store as another window would.
 */
import { click, doublePress } from '@quendal/design-system/layers/testing/hands'
import { heardConsole } from '@quendal/kit/testing/console'
import { BlockEditProvider, useBlockEdit } from '@quendal/rich-content/artifacts/fields'
import { type ArtifactStageProps, ArtifactStageView } from '@quendal/rich-content/artifacts/stage'
import { stateKeepingHost } from '@quendal/rich-content/testing/state-keeping-host'
import { useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

const MESSAGE = '5f0c5a52-7d1b-4c1e-9d54-0d6a3c1f2b11'

/** What the database holds for the guides of the message, whichever window has written it. */
let stored: ReturnType<typeof stateKeepingHost>

beforeEach(() => {
  stored = stateKeepingHost({ unifiedBlocks: true })
})

/**
 * A string goes in as it is, which Markdown lists and broken JSON need; other values are written
 * as JSON first.
 */
const draw = (canvasType: string, value: unknown, more: Partial<ArtifactStageProps> = {}) =>
  render(
    <ArtifactStageView
      canvasType={canvasType}
      messageId={MESSAGE}
      raw={typeof value === 'string' ? value : JSON.stringify(value)}
      {...more}
    />,
  )
const button = (name: string | RegExp) => page.getByRole('button', { name })
const checkbox = (name: string | RegExp) => page.getByRole('checkbox', { name })
/** A list whose text can be changed, as its Controls change it. */
function EditableList({ list, canvasType = 'tasks' }: { list: string; canvasType?: string }) {
  // The source lives in this state, so a change made through the provider draws the guide again
  // from the new text.
  const [source, setSource] = useState(list)
  return (
    <BlockEditProvider source={source} replace={(_, next) => setSource(next)}>
      <AddOnTop />
      <ArtifactStageView canvasType={canvasType} messageId={MESSAGE} raw={source} />
    </BlockEditProvider>
  )
}
function AddOnTop() {
  const edit = useBlockEdit()
  return (
    <button type="button" onClick={() => edit?.write(`- [ ] Sign\n${edit.source}`)}>
      Add on top
    </button>
  )
}
/**
 * The first entry is enough because the tests that read it store the state of one guide. It is
 * undefined until something is written, so it is polled.
 */
const theState = () => [...stored.values()][0]

test('two windows tick one recipe, and both ticks stay', async () => {
  await draw('recipe', {
    title: 'Soup',
    ingredients: [{ amount: '1/2 l', item: 'water' }, { item: 'kale' }],
    instructions: [{ action: 'Boil', description: 'Boil it all.' }],
  })
  await expect.element(button(/water/)).toBeVisible()
  await button(/water/).click()
  // Ingredients are stored by their index: water is 0 and kale is 1.
  await expect.poll(theState).toEqual({ checkedIngredients: [0] })
  // The other window ticks the kale, which is heard of here when this one is looked at again.
  const [key = ''] = stored.keys()
  stored.set(key, { checkedIngredients: [0, 1] })
  window.dispatchEvent(new Event('focus'))
  await button(/Boil it all/).click()
  await expect.element(page.getByText('Recipe complete')).toBeVisible()
  // The step's tick has to join what the other window wrote. Writing this window's older state
  // would have left [0] and lost the kale.
  await expect.poll(theState).toEqual({ checkedIngredients: [0, 1], completedSteps: [0] })

  await button('Increase servings').click()
  await button('Increase servings').click()
  // At a multiplier of 2, 1/2 l becomes 1 l. The tick stays although the button's words have
  // changed, since it belongs to the index.
  const water = button('1 l water')
  await expect.element(water).toHaveAttribute('aria-pressed', 'true')
  await button('Start again').click()
  await expect.element(water).toHaveAttribute('aria-pressed', 'false')
  // Starting again clears the ticks but keeps the chosen servings.
  await expect.poll(theState).toEqual({ checkedIngredients: [], completedSteps: [], servingMultiplier: 2 })
})

test('a decision tree is walked by keyboard, and found again where it was left', async () => {
  const tree = {
    title: 'Sail today?',
    root: {
      question: 'A gale?',
      yes: { question: 'Over by noon?', no: { action: 'Stay in' } },
      no: { action: 'Sail' },
    },
  }
  const first = await draw('decision-tree', tree)
  await expect.element(button('Yes')).toBeVisible()
  // The walk begins at the root, so there is nothing to go back to.
  await expect.element(button('Go back')).toBeDisabled()
  button('Yes').element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('Step 2')).toBeVisible()
  // The second question has only a no branch, so Yes leads nowhere and can't be pressed.
  await expect.element(button('Yes')).toBeDisabled()
  button('No').element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('Recommended Action')).toBeVisible()
  // The answers are gone, and the next thing that the keyboard reaches is what to do now.
  await userEvent.tab()
  await expect.element(button('Mark as Completed')).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  // A node's id is the path of answers that leads to it: yes and then no from the root give
  // root-yes-no.
  await expect.poll(theState).toMatchObject({ currentNodeId: 'root-yes-no', completedPaths: ['root-yes-no'] })
  await first.unmount()

  await draw('decision-tree', tree)
  await expect.element(button('Completed')).toBeDisabled()
  // One step back from root-yes-no is root-yes, the question about noon.
  await button('Go back').click()
  await expect.element(page.getByText('Over by noon?')).toBeVisible()
})

test('a double press answers one question', async () => {
  const deep = { question: 'One?', yes: { question: 'Two?', yes: { question: 'Three?', yes: { question: 'Four?' } } } }
  await draw('decision-tree', { title: 'Deep', root: deep })
  await button('Yes').click()
  await expect.element(page.getByText('Step 2')).toBeVisible()
  // From here on, the next question's answers come where those of the last one were.
  await doublePress(button('Yes'))
  await expect.element(page.getByText('Step 3')).toBeVisible()
  await button('Yes').click()
  await expect.element(page.getByText('Step 4')).toBeVisible()
})

test('whoever selects a comparison copies its marks as words', async () => {
  const { container } = await draw('comparison', {
    title: 'Couriers',
    items: ['Van', 'Bicycle'],
    criteria: [{ name: 'After six', type: 'boolean', values: [true, false] }],
  })
  await expect.element(page.getByText('Bicycle')).toBeVisible()
  getSelection()?.selectAllChildren(container)
  // The words have to come out row by row, each item before its own mark. The s flag lets the dots
  // run across the line breaks of the copied text.
  expect(getSelection()?.toString()).toMatch(/Van\s.*Yes\s.*Bicycle\s.*No/s)
})

test('a comparison is sorted and filtered by keyboard', async () => {
  const { container } = await draw('comparison', {
    title: 'Boats',
    items: ['Yawl', 'Gig'],
    criteria: [{ name: 'Price', values: ['$1,200', '€900'], type: 'cost' }],
  })
  // Gives the text of each row with its white space evened out, so name and price stand together
  // as in Gig€900. A hidden column drops out of it.
  const firstCells = () =>
    [...container.querySelectorAll('tbody tr')].map((row) => row.textContent?.replace(/\s+/g, ' ').trim())
  await expect.poll(firstCells).toEqual(['Yawl$1,200', 'Gig€900'])
  const price = page.getByRole('columnheader', { name: 'Price' })
  price.getByRole('button').element().focus()
  await userEvent.keyboard('{Enter}')
  // Sorted by amount, 900 comes before 1,200, whatever the currency signs and the comma.
  await expect.poll(firstCells).toEqual(['Gig€900', 'Yawl$1,200'])
  await expect.element(price).toHaveAttribute('aria-sort', 'ascending')
  await page.getByRole('searchbox').fill('yaw')
  await expect.poll(firstCells).toEqual(['Yawl$1,200'])
  await page.getByTitle('Hide Price').click()
  await expect.poll(firstCells).toEqual(['Yawl'])
  // Compared as a whole: the sorting and the hidden column are stored, the words of the search are
  // not.
  await expect.poll(theState).toEqual({ sortBy: 'Price', sortDirection: 'asc', hiddenColumns: ['Price'] })
})

test('ticks of a checklist follow their rows when one is added above', async () => {
  await render(<EditableList list={'- [ ] Pack\n  - [ ] Socks\n- [ ] Call'} />)
  await expect.element(checkbox('Pack')).toBeVisible()
  await checkbox('Pack').click()
  // Counts only the top rows, Pack and Call. Socks is ticked along with Pack, but doesn't add to
  // the number.
  await expect.element(page.getByText('Main: 1 of 2')).toBeVisible()
  // The keys hold a position as well as the text.
  await expect.poll(theState).toMatchObject({ checkboxState: { 'task-0-Pack': true, 'subtask-1-Socks': true } })

  // Sign now stands first and moves the others down by one, so Pack is no longer at the 0 of its
  // stored key. The ticks must still find their rows, and Sign must not take over the one from its
  // new place.
  await button('Add on top').click()
  await expect.element(checkbox('Sign')).not.toBeChecked()
  await expect.element(checkbox('Pack')).toBeChecked()
  await expect.element(checkbox('Socks')).toBeChecked()
  await expect.element(checkbox('Call')).not.toBeChecked()
})

test('a checklist of several parts names each', async () => {
  const { container } = await draw('tasks', '## Before\n- [ ] Pack\n### On the day\n- [ ] Keys')
  await expect.element(checkbox('Keys')).toBeVisible()
  const named = () => [...container.querySelectorAll('li')].map(({ textContent }) => textContent)
  // Each part is a list item around its own rows, so its text appears once with the name in front
  // and once more for the row inside.
  expect(named()).toEqual(['BeforePack', 'Pack', 'On the dayKeys', 'Keys'])
})

test('a checklist shows its other words, too', async () => {
  await draw('tasks', 'For four days.\n- [ ] Pack\n\nAsk Ann.')
  await expect.element(checkbox('Pack')).toBeVisible()
  await expect.element(page.getByText('For four days.')).toBeVisible()
  await expect.element(page.getByText('Ask Ann.')).toBeVisible()
})

test('a progress tracker that is written as a list can be ticked, and changed by its Controls', async () => {
  await render(<EditableList canvasType="progress" list={'### Trip\n**Before**\n- [ ] Pack\n- [ ] Call'} />)
  await click(button('Pack'))
  await expect.element(page.getByText('1/2 tasks')).toBeVisible()
  // The steps of a written list have no ids, and the tick is stored under the step's text.
  await expect.poll(theState).toEqual({ completed: ['Pack'] })
  await click(button('Controls'))
  // The second switch belongs to Call. The finished count then adds this change, made through the
  // Controls, to the tick of Pack.
  await click(page.getByRole('switch', { name: 'Done' }).nth(1))
  await expect.element(page.getByText('2/2 tasks')).toBeVisible()
})

test('rows of a checklist are put away, and new ones last as long as the view', async () => {
  // Stands in for the clipboard, so the test can see what is copied without needing permission to
  // write there.
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  await draw('tasks', '## Trip\n- [ ] Pack\n- [x] Call')
  await expect.element(page.getByText('Trip')).toBeVisible()
  await button('Actions').first().click()
  await page.getByRole('menuitem', { name: 'Add Below' }).click()
  await expect.element(page.getByText('Only in this view, until it closes.')).toBeVisible()
  // Typed without a click first, so the new row must already have the focus.
  await userEvent.keyboard('Sign{Enter}')
  // Call is ticked in the source itself, so one of the three rows is done before Sign is ticked.
  await expect.element(page.getByText('Main: 1 of 3')).toBeVisible()
  await checkbox('Sign').click()
  await expect.element(page.getByText('Main: 2 of 3')).toBeVisible()
  // Neither the added row nor its tick may reach the store, as the notice in the view says.
  expect(stored.size).toBe(0)

  await button('Actions').first().click()
  await page.getByRole('menuitem', { name: 'Archive' }).click()
  await expect.element(checkbox('Pack')).not.toBeInTheDocument()
  await button('Copy source').click()
  // Copying gives the source as written: Sign is not in it, and the archived Pack still is.
  await expect.poll(() => write.mock.calls).toEqual([['## Trip\n- [ ] Pack\n- [x] Call']])
  write.mockRestore()
  await button('1 archived').click()
  await button('Restore').click()
  // Pack comes back unticked, so Call and Sign are the two that are done.
  await expect.element(page.getByText('Main: 2 of 3')).toBeVisible()
})

test.for([
  [
    'progress',
    {
      title: 'A',
      phases: [
        {
          id: 'category-1',
          name: 'B',
          steps: [
            { id: 'x', text: 'C' },
            { id: 'x', text: 'D' },
          ],
        },
      ],
    },
  ],
  ['troubleshooting', { title: 'A', issues: [{ symptom: 'B', solutions: [{ title: 'C', steps: ['D'] }] }] }],
  ['resources', { title: 'A', categories: [{ name: 'B', resources: [{ title: 'C' }] }] }],
  ['research', { title: 'A', findings: ['C'] }],
  ['recipe', { title: 'A', ingredients: ['C'] }],
] as const)('a %s that can’t be read shows its source, and a small one is drawn', async ([canvasType, value]) => {
  // Each case has the least that its type needs to be drawn, and the word C somewhere in it. The
  // two steps of the progress case share one id, which must not keep them from being drawn.
  heardConsole()
  const { rerender } = await draw(canvasType, value)
  await expect.element(page.getByText('C', { exact: true }).first()).toBeVisible()
  // Broken off inside the title, the text holds no whole value to show, so its source is shown
  // instead.
  await rerender(<ArtifactStageView canvasType={canvasType} raw={'{"title": "A'} />)
  await expect.element(page.getByText('Its text could not be read.')).toBeVisible()
  // The same text during a stream may still become whole, so a loader stands there and not the
  // notice.
  await rerender(<ArtifactStageView canvasType={canvasType} raw={'{"title": "A'} isStreamActive />)
  await expect.element(page.getByText('Initializing Orvek...')).toBeVisible()
})

test.for([
  ['recipe', { title: 'A', ingredients: ['Kale', 'Salt'] }, 'Kale'],
  [
    'progress',
    { title: 'A', phases: [{ id: 'category-1', name: 'B', steps: [{ text: 'Pack' }, { text: 'Sail' }] }] },
    'Pack',
  ],
  ['timeline', { title: 'A', events: [{ title: 'Book the crane' }, { title: 'Load' }] }, 'Book the crane'],
  ['comparison', { title: 'A', items: ['Gig'], criteria: [{ values: ['Oak'] }, { values: ['Blue'] }] }, 'Oak'],
  [
    'decision-tree',
    { title: 'A', root: { question: 'A gale?', yes: { action: 'Stay' }, no: { action: 'Go' } } },
    'Yes',
  ],
] as const)('of a %s that breaks off there is what had arrived', async ([canvasType, value, words]) => {
  // Cutting eight characters takes "Salt"]} from the recipe, for example, and leaves a text that
  // ends after Kale and its comma. What stands before the break must be drawn.
  const { container } = await draw(canvasType, JSON.stringify(value).slice(0, -8))
  await expect.element(page.getByText(words, { exact: true }).first()).toBeVisible()
  // What could be read must not come with the notice for unread text.
  expect(container.textContent).not.toMatch(/Blu|could not be/)
})
