/*
 * Runs the timeline in a real browser page, from raw JSON to what a person sees, ticks, filters
 * and imports. Most tests render the same small plan through the artifact stage and read the
 * progress count, such as 1/3 events, to tell what has happened. A host that keeps state stands in
 * for the database and is made anew before each test, so ticks outlive a second render but not the
 * test. The last test renders the block header by itself in a narrow window.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { ArtifactStageView } from '@quendal/rich-content/artifacts/stage'
import type { BlockMenuRow } from '@quendal/rich-content/blocks/menu/rows'
import { BlockMenuScope, useBlockMenuRow } from '@quendal/rich-content/blocks/menu/scope'
import { StreamCutOffContext } from '@quendal/rich-content/contexts/message-state'
import { registerKindHost } from '@quendal/rich-content/host'
import { stateKeepingHost } from '@quendal/rich-content/testing/state-keeping-host'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { BlockHeaderWrapper } from './block-header-wrapper'

/**
 * Both renders of the first test use this same id, as a reloaded message would.
 */
const MESSAGE = '5f0c5a52-7d1b-4c1e-9d54-0d6a3c1f2b12'

const event = (id: number, title: string, more: object = {}) => ({ id, title, ...more })
/**
 * The id 1 stands in both periods on purpose. The reader keeps it for Dig and gives Roof the id
 * p1-e0, so ticking one leaves the other alone. Dig is completed from the start, which makes the
 * first count 1/3.
 */
const PLAN = {
  title: 'Harbour',
  periods: [
    { period: 'Setup', events: [event(1, 'Dig', { status: 'completed', category: 'Earth' }), event(2, 'Fill')] },
    { period: 'Build', events: [event(1, 'Roof')] },
  ],
}

/** What the database holds for the timelines of the message. */
let stored: ReturnType<typeof stateKeepingHost>

beforeEach(() => {
  stored = stateKeepingHost()
})

const timeline = (more: object = {}) => (
  <ArtifactStageView canvasType="timeline" messageId={MESSAGE} raw={JSON.stringify(PLAN)} {...more} />
)
const button = (name: string | RegExp) => page.getByRole('button', { name })
const tick = (name: string) => page.getByRole('checkbox', { name })

test('events are ticked by keyboard up to the end, stay so after a reload, and can begin again', async () => {
  const first = await render(timeline())
  await expect.element(page.getByText('1/3 events')).toBeVisible()
  await expect.element(tick('Dig')).toBeChecked()
  tick('Fill').element().focus()
  await userEvent.keyboard(' ')
  await expect.element(page.getByText('2/3 events')).toBeVisible()
  await expect.element(button(/^Setup/)).toHaveTextContent('SetupComplete')
  // The tick shows before it is stored. Unmounting without waiting for the store could let the
  // second render start from the old state.
  await expect.poll(() => stored.size).toBe(1)
  await first.unmount()

  await render(timeline())
  await expect.element(page.getByText('2/3 events')).toBeVisible()
  // Only the first period is open at the start, so Roof isn't on the page until Build is unfolded.
  await button(/^Build/).click()
  await page.getByText('Roof').click()
  await expect.element(page.getByText('All events in Harbour have been completed!')).toBeVisible()
  // Starting again marks each event as not done, Dig too. Its completed status no longer counts
  // then, hence 0/3 and not 1/3.
  await button('Start Again').click()
  await expect.element(page.getByText('0/3 events')).toBeVisible()
})

test('what is cut off is never complete, and a category leaves the others out', async () => {
  // Leaves only Dig, which is completed. All that has arrived is done, so nothing but the cut-off
  // can keep Setup from showing as complete.
  const done = { ...PLAN, periods: PLAN.periods.slice(0, 1).map((one) => ({ ...one, events: one.events.slice(0, 1) })) }
  const { rerender } = await render(
    <StreamCutOffContext value={true}>{timeline({ raw: JSON.stringify(done) })}</StreamCutOffContext>,
  )
  await expect.element(page.getByText('1/1 shown · cut off')).toBeVisible()
  await expect.element(button(/^Setup/)).not.toHaveTextContent('SetupComplete')
  await expect.element(button('Start Again')).not.toBeInTheDocument()
  await rerender(<StreamCutOffContext value={false}>{timeline()}</StreamCutOffContext>)
  await page.getByRole('combobox', { name: 'Filter by category' }).click()
  await page.getByRole('menuitemradio', { name: 'Earth' }).click()
  await expect.element(button(/^Build/)).not.toBeInTheDocument()
  // Fill isn't done, but it has no category and is filtered out. Of Setup only Dig remains, so the
  // period counts as complete.
  await expect.element(button(/^Setup/)).toHaveTextContent('SetupComplete')
})

test('while it arrives it loads, and only then says that it can’t be read', async () => {
  const started = { raw: '{"title": "Harbour", "per', isStreamActive: true }
  const { rerender } = await render(timeline(started))
  await expect.element(page.getByText('Initializing Orvek...')).toBeVisible()
  // An empty list of periods is an error to the reader, yet while the stream is active it must
  // still show as loading. The same data fails visibly once the stream ends.
  await rerender(timeline({ ...started, serverData: { title: 'Harbour', periods: [] } }))
  await expect.element(page.getByText('Initializing Orvek...')).toBeVisible()
  await rerender(timeline({ ...started, isStreamActive: false }))
  await expect.element(page.getByText('This timeline could not be drawn')).toBeVisible()
})

/** Answers the page's file dialog with a file of this text; without one, it is cancelled. */
function chooseFile(text?: string): void {
  // Catches the click that would open the dialog, for one call only, so chooseFile has to run
  // before each press of the import button. It is a plain function because it needs the clicked
  // input as its this.
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementationOnce(function (this: HTMLInputElement) {
    if (text === undefined) {
      this.dispatchEvent(new Event('cancel'))
      return
    }
    // A FileList can't be constructed directly, so a DataTransfer supplies one for the input.
    const files = new DataTransfer()
    files.items.add(new File([text], 'plan.json'))
    this.files = files.files
    this.dispatchEvent(new Event('change'))
  })
}

test('a file takes the place of what shows, unless it holds no timeline', async () => {
  const heard = heardConsole()
  await render(timeline())
  await expect.element(page.getByText('1/3 events')).toBeVisible()
  chooseFile()
  await button('Import from JSON file').click()
  // Three ways to fail: JSON that breaks off, a record with no list at all, and a list whose one
  // entry, 4, gives no event.
  for (const wrong of ['{"title', '{"title": "Other"}', '{"title": "Other", "periods": [4]}']) {
    // Errors add up over the loop, so each file is measured against the count just before it.
    // Otherwise the first failure would answer for the later ones.
    const before = heard.error.length
    chooseFile(wrong)
    await button('Import from JSON file').click()
    await expect.poll(() => heard.error.length).toBeGreaterThan(before)
  }
  await expect.element(page.getByText('Check the file format').first()).toBeVisible()
  await expect.element(page.getByText('1/3 events')).toBeVisible()

  // The event says completed, but an imported timeline begins with all marks set to false, so the
  // count is 0/1 and the box is empty.
  chooseFile(JSON.stringify({ title: 'Other', periods: [{ events: [event(1, 'Sail', { status: 'completed' })] }] }))
  await button('Import from JSON file').click()
  await expect.element(page.getByText('0/1 events')).toBeVisible()
  await expect.element(tick('Sail')).not.toBeChecked()
})

/**
 * Adds a row to the surrounding menu scope from outside the header, to show that both end up in
 * one menu.
 */
function BlockRow(row: BlockMenuRow) {
  useBlockMenuRow(row)
  return null
}

test('in a narrow window everything stands in one menu', async () => {
  await page.viewport(400, 700)
  try {
    const run = vi.fn()
    registerKindHost({ unifiedBlocks: true })
    await render(
      <BlockMenuScope>
        <BlockRow id="copy" label="Copy block" run={() => {}} />
        <BlockHeaderWrapper
          title="Harbour"
          exportData={{}}
          onDataImport={() => true}
          extraActions={<span>Wide only</span>}
          extraMenuItems={[{ key: 'a', row: 'print', label: 'Sail', action: run }]}
        />
      </BlockMenuScope>,
    )
    await button('More options').click()
    const items = page.getByRole('menuitem')
    await expect.element(items.first()).toBeVisible()
    expect(items.elements().map(({ textContent }) => textContent)).toEqual([
      'Import from JSON',
      'Save as JSON',
      'Sail',
      'Copy block',
    ])
    await expect.element(button('This block')).not.toBeInTheDocument()
    // Counted from zero, this is Sail, the header's extra item, whose action must run once.
    await items.nth(2).click()
    expect(run).toHaveBeenCalledOnce()
    expect(document.body.textContent).not.toContain('Wide only')
  } finally {
    // Restored even when an expectation fails, so that a later test doesn't run in the narrow
    // window.
    await page.viewport(1000, 700)
  }
})
