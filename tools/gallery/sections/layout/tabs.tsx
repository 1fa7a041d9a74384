/*
 * Compares the tab rows and segmented controls of two modules, `control-tabs` and `tabs`, which
 * export some of the same names; those of the second are renamed on import. The rows in the first
 * three samples share one value, so a press in one moves the mark in the others. The two samples
 * with panels start from a default and keep their own state.
 */
import { SegmentedControl, Tabs, TabsList, TabsPanel, TabsTrigger } from '@quendal/design-system/control-tabs'
import {
  SegmentedControl as LightSegmentedControl,
  Tabs as PageTabs,
  TabsList as PageTabsList,
  TabsTrigger as PageTabsTrigger,
  TabsContent,
} from '@quendal/design-system/tabs'
import { CopyGlyph, SearchGlyph, StarGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'

export const title = 'Tabs and segmented controls'

/**
 * Each entry shows another extra: a count, an icon, a status, and being disabled. The values are
 * what the state holds, and the labels are only shown.
 */
const BOXES = [
  { value: 'inbox', label: 'Inbox', count: 3 },
  { value: 'sent', label: 'Sent', icon: <CopyGlyph /> },
  { value: 'waiting', label: 'Waiting', status: { label: 'Late', tone: 'warning' } },
  { value: 'old', label: 'Archive', disabled: true },
]
/**
 * The labels are icons without text, so `ariaLabel` gives them a name. The values are taken from
 * `BOXES`, because this control shares its state; when Waiting is chosen, neither of the two
 * matches.
 */
const VIEWS = [
  { value: 'inbox', label: <SearchGlyph />, ariaLabel: 'Search' },
  { value: 'sent', label: <StarGlyph />, ariaLabel: 'Starred' },
]

export default function TabRows() {
  // Starts at a value that is in both lists, so each control has something marked at first.
  const [value, onValueChange] = useState('inbox')
  // Spread into each row before its own props, which may then replace a part: the control named
  // Views keeps the value and the setter but puts `VIEWS` in place of `BOXES`.
  const row = { value, onValueChange, data: BOXES }
  // In the narrow boxes the components themselves are the list, and the capital in `Row` lets JSX
  // use one as a tag. `resize-x` works only together with an overflow that is not visible, hence
  // `overflow-hidden`. Further down, a trigger finds its panel by an equal `value`, so the two
  // must be changed together. The first of these puts the list and panels of `control-tabs` into
  // the root of `tabs`; the second takes its parts from `tabs` alone.
  return (
    <>
      <Example title="Tabs" className="flex-col flex-nowrap items-stretch gap-4">
        {['underline', 'capsule', 'boxed', 'pill', 'tinted'].map((variant) => (
          <div key={variant}>
            <Tabs {...row} variant={variant} aria-label={variant} tone="success" />
          </div>
        ))}
      </Example>
      <Example title="Segmented controls">
        <SegmentedControl {...row} aria-label="Boxes" />
        <SegmentedControl {...row} aria-label="Boxes, with dots" statusDisplay="dot" />
        <SegmentedControl {...row} aria-label="Views" data={VIEWS} />
        <SegmentedControl {...row} aria-label="Small" size="sm" />
        <SegmentedControl {...row} aria-label="Hero" hero />
        <LightSegmentedControl {...row} aria-label="Light" />
      </Example>
      <Example title="In a box that is too narrow" note="Drag its corner." className="flex-col items-stretch">
        {[Tabs, SegmentedControl].map((Row, index) => (
          <div key={index === 0 ? 'tabs' : 'segments'} className="w-60 max-w-full resize-x overflow-hidden border p-2">
            <Row {...row} overflow="menu" aria-label="Boxes" />
          </div>
        ))}
      </Example>
      <Example title="With their panels" className="grid items-start gap-4 sm:grid-cols-2">
        <PageTabs defaultValue="inbox">
          <TabsList variant="underline" aria-label="Boxes">
            <TabsTrigger value="inbox">Inbox</TabsTrigger>
            <TabsTrigger value="sent">Sent</TabsTrigger>
          </TabsList>
          <TabsPanel value="inbox" inset>
            Three letters
          </TabsPanel>
          <TabsPanel value="sent" inset>
            None yet
          </TabsPanel>
        </PageTabs>
        <PageTabs defaultValue="inbox">
          <PageTabsList aria-label="Boxes">
            <PageTabsTrigger value="inbox">Inbox</PageTabsTrigger>
            <PageTabsTrigger value="sent">Sent</PageTabsTrigger>
          </PageTabsList>
          <TabsContent value="inbox" frame="card" padding="md">
            Three letters
          </TabsContent>
          <TabsContent value="sent">None yet</TabsContent>
        </PageTabs>
      </Example>
    </>
  )
}
