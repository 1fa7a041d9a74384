/*
 * Browser tests of the chat frame together with its header row, raw data and extra options.
 * Controls plays the host's part and is registered by the tests that need it, while View prints
 * what the context hooks answer and holds an input whose text shows whether the view stayed
 * mounted.
 */
import { KindFullScreen } from '@quendal/rich-content/blocks/full-screen'
import { BlockMenuScope, useBlockMenuRows } from '@quendal/rich-content/blocks/menu/scope'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { type ReactNode, useState } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { type KindChatControlsProps, KindChatFrame, KindChatHeaderRow, useInKindChat, useIsKindChatFor } from './'

beforeEach(freshHost)

/**
 * The toolbar's name joins form and label, so floating controls without a label are found as
 * "floating" and those in a labelled row as "row Quiz".
 */
function Controls({ form, label, fullScreen, extraOptions, onRawData, children }: KindChatControlsProps) {
  return (
    <div role="toolbar" aria-label={`${form} ${label ?? ''}`.trim()}>
      {children}
      <button type="button" onClick={onRawData}>
        {'Data'}
      </button>
      {fullScreen && (
        <button type="button" onClick={fullScreen.run}>
          {'Enlarge'}
        </button>
      )}
      {extraOptions.map(({ key, label, run }) => (
        <button type="button" key={key} onClick={run}>
          {label}
        </button>
      ))}
    </div>
  )
}

function View() {
  const [typed, setTyped] = useState('')
  return (
    <>
      <input aria-label="Answer" value={typed} onChange={({ target }) => setTyped(target.value)} />
      <p data-testid="inside">{`${useInKindChat()} ${useIsKindChatFor('quiz')} ${useIsKindChatFor('chart')}`}</p>
    </>
  )
}

const Quiz = ({ source = '{"__kind":"quiz"}', header }: { source?: string; header?: ReactNode }) => (
  // Away from the window's edge, where its scroll bar would take the press.
  <div style={{ margin: 60 }}>
    <KindChatFrame kind="quiz" settled source={source} fullScreenInMenu>
      {header}
      <View />
    </KindChatFrame>
  </div>
)

/**
 * A locator looks at the page each time it is used, so it can be made before anything is rendered.
 */
const floating = page.getByRole('toolbar', { name: 'floating' })
const inside = page.getByTestId('inside')

test('without the host’s controls a frame leaves its view alone', async () => {
  const { container } = await render(<Quiz header={<KindChatHeaderRow kind="quiz">Title</KindChatHeaderRow>} />)
  // The answers stand for any frame, a quiz frame and a chart frame. All are false, since without
  // host controls the context is null.
  await expect.element(inside).toHaveTextContent('false false false')
  expect(container.querySelector('[data-kind-chat]')).toBeNull()
  expect(container.textContent).toContain('Title')
})

test('the data takes the place of the view, which keeps what was typed', async () => {
  registerKindHost({ app: { KindChatControls: Controls } })
  // The source is no JSON on purpose: it has to appear as the text it is.
  await render(<Quiz source="{not json" />)
  await expect.element(inside).toHaveTextContent('true true false')
  await page.getByLabelText('Answer').fill('Lisbon')
  await floating.getByRole('button', { name: 'Data' }).click()
  await expect.element(page.getByText('{not json')).toBeVisible()
  await expect.element(page.getByLabelText('Answer')).not.toBeVisible()
  // Outside of full screen, the floating box goes while the data is shown; the way back is the
  // button beside the data.
  expect(floating.elements()).toEqual([])
  await page.getByRole('button', { name: 'Back to the shape' }).click()
  // The input keeps its text in React state, which would be lost if the view were unmounted and
  // mounted again.
  await expect.element(page.getByLabelText('Answer')).toHaveValue('Lisbon')
})

test('a header row of the kind takes the controls over, another one doesn’t', async () => {
  registerKindHost({ app: { KindChatControls: Controls }, unifiedBlocks: true })
  const { rerender } = await render(<Quiz header={<KindChatHeaderRow kind="chart">Sales</KindChatHeaderRow>} />)
  // The chart row draws only its own text here, as its kind differs from the frame's.
  await expect.element(floating).toBeVisible()
  await rerender(<Quiz header={<KindChatHeaderRow kind="quiz">Capitals</KindChatHeaderRow>} />)
  // No label is given, so "Quiz" comes from the kind's name, which the row uses because blocks are
  // unified.
  await expect.element(page.getByRole('toolbar', { name: 'row Quiz' })).toHaveTextContent('CapitalsData')
  expect(floating.elements()).toEqual([])
})

test('the controls offer the rows of the block menus around, and full screen once', async () => {
  registerKindHost({ app: { KindChatControls: Controls }, unifiedBlocks: true })
  const ran: string[] = []
  // Draws nothing and only adds rows to the menu scope around it. The row with the id "fullscreen"
  // has to be left out of the options, as the frame offers full screen itself.
  function Rows(): null {
    useBlockMenuRows([
      { id: 'copy', label: 'Copy block', run: () => ran.push('Copy block') },
      { id: 'fullscreen', label: 'Large', run: () => ran.push('Large') },
    ])
    return null
  }
  await render(
    <BlockMenuScope>
      <Rows />
      <KindFullScreen title="Quiz">
        <Quiz />
      </KindFullScreen>
    </BlockMenuScope>,
  )
  await floating.getByRole('button', { name: 'Copy block' }).click()
  // Exactly one action ran, and no button stands for the block menu's own full screen row.
  expect({ ran, large: page.getByRole('button', { name: 'Large' }).elements() }).toEqual({
    ran: ['Copy block'],
    large: [],
  })

  // In full screen the floating controls get no full screen entry and an exit button stands beside
  // them, so "Enlarge" can be seen again only after closing.
  await floating.getByRole('button', { name: 'Enlarge' }).click()
  await page.getByRole('button', { name: 'Exit full screen' }).click()
  await expect.element(floating.getByRole('button', { name: 'Enlarge' })).toBeVisible()
})
