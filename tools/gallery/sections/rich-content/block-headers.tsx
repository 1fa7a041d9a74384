/*
 * Lays out block headers in four looks and in a few smaller variants, together with the menus that
 * belong to them. A component that draws nothing hands menu rows to the scope around it, while the
 * header stands beside it in that same scope. Each look has its own scope and its own full-screen
 * wrapper, so rows and state of one block do not mix with those of the next. The host is
 * registered once for the page, when it mounts.
 */
import { Button } from '@quendal/design-system/control-button'
import { CopyGlyph, DownloadGlyph, TableGlyph } from '@quendal/icons/glyphs'
import { BlockKindLabelProvider } from '@quendal/rich-content/blocks/claims/block-label'
import { KindFullScreen, KindFullScreenButton } from '@quendal/rich-content/blocks/full-screen'
import { BlockHeaderRow, BlockHeaderRowBase } from '@quendal/rich-content/blocks/header/block-header-row'
import { BlockOverflowMenu } from '@quendal/rich-content/blocks/menu/overflow-menu'
import { BlockMenuScope, useBlockMenuRows } from '@quendal/rich-content/blocks/menu/scope'
import { registerKindHost } from '@quendal/rich-content/host'
import { useLayoutEffect, useState } from 'react'
import { Example } from '../../example'

export const title = 'Block headers'

/**
 * Goes to the "block" look alone, to show a title too long for its row; the other looks get a
 * single word.
 */
const LONG = 'What the harbour office charged each berth in the four quarters of last year, with and without power'

/**
 * Has to stand inside a menu scope, since that is where its rows go. It is a component and not a
 * plain call because the hook must run below the scope provider.
 */
function Rows(): null {
  // The chart row's label and action both come from this flag, so a press switches "Chart this" to
  // "Hide chart" and back for this one block.
  const [showsChart, setShowsChart] = useState(false)
  useBlockMenuRows([
    { id: 'copy', label: 'Copy block', icon: CopyGlyph, run: () => {} },
    { id: 'download', label: 'Download CSV', icon: DownloadGlyph, run: () => {} },
    { id: 'print', label: 'Print', disabled: true, reason: 'Nothing to print yet', run: () => {} },
    { id: 'chart', label: showsChart ? 'Hide chart' : 'Chart this', run: () => setShowsChart(!showsChart) },
  ])
  return null
}

/**
 * Passed straight to the overflow menu, while the rows of the component above reach the same scope
 * through the hook; the last example has both at once.
 */
const more = [{ key: 'sort', label: 'Sort by price' }]

export default function BlockHeaders() {
  // The arrow returns the registration's result, which React then calls as cleanup when the page
  // goes away.
  useLayoutEffect(() => registerKindHost({ unifiedBlocks: true }), [])
  return (
    <>
      <Example
        title="Looks"
        note="Each has one title, one type label, and one menu for all that can be done with the block."
        className="grid gap-4"
      >
        {(['block', 'kind', 'kind-md', 'label'] as const).map((look) => (
          <BlockKindLabelProvider key={look} kind="comparison_table">
            <BlockMenuScope>
              <KindFullScreen>
                <BlockHeaderRow
                  look={look}
                  title={look === 'block' ? LONG : 'Berths'}
                  subtitle="Ardmore, 2025"
                  icon={<TableGlyph className="size-4" />}
                  stats={[
                    { label: 'berths', value: 42 },
                    { label: 'free', value: 3 },
                  ]}
                  actions={<Button variant="quiet" icon={<CopyGlyph />} aria-label="Copy" />}
                  fullScreen={<KindFullScreenButton />}
                />
                <Rows />
              </KindFullScreen>
            </BlockMenuScope>
          </BlockKindLabelProvider>
        ))}
      </Example>
      <Example title="Other parts" className="grid gap-4">
        <BlockHeaderRowBase title="Tides of **Ardmore**" streaming="Drawing" />
        <BlockHeaderRowBase shortTitle title="Tides" subtitle="12 rows" />
        <BlockMenuScope>
          <BlockHeaderRowBase title="A view with a menu of its own" actions={<BlockOverflowMenu items={more} />} />
          <Rows />
        </BlockMenuScope>
      </Example>
    </>
  )
}
