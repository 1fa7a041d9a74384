/*
 * Runs one summary card through its kinds of body and its states. Bodies and states are kept as
 * name and value pairs, and the name becomes both React key and card title. The same bodies are
 * drawn twice, once filled and once loading, so a new pair appears in both grids. Props are
 * layered from general to particular: shared defaults, then a body, then the overrides of a state.
 */
import { Button } from '@quendal/design-system/control-button'
import { SummaryCard, type SummaryCardBody, type SummaryCardProps } from '@quendal/design-system/summary-card'
import { EllipsisGlyph, StarGlyph } from '@quendal/icons/glyphs'
import { Example } from '../../example'
import { FiveHundred, LONG_NAME } from '../../samples'

export const title = 'Summary cards'

/**
 * Cells are matched to columns by key, so every row uses the names 'name' and 'sum'. The sums are
 * text that is already formatted. The third row leaves out href and mark to show a plain row
 * beside the linked ones.
 */
const ORDERS: SummaryCardBody = {
  kind: 'table',
  columns: [
    { key: 'name', label: 'Order' },
    { key: 'sum', label: 'Sum', align: 'end', width: 'sm' },
  ],
  rows: [
    { key: '1', cells: { name: 'Chairs for the hall', sum: '1,204' }, href: '#1', mark: { node: <StarGlyph /> } },
    { key: '2', cells: { name: LONG_NAME, sum: '88' }, href: '#2', mark: { node: <StarGlyph />, round: true } },
    { key: '3', cells: { name: 'Not a link', sum: '7' } },
  ],
}
/**
 * Fields without a value sit in missing, apart from items, and bring their own onAdd. Owner has a
 * menu where the others have a value.
 */
const PROFILE: SummaryCardBody = {
  kind: 'list',
  items: [
    { key: 'a', label: 'Phone', value: '+1 555 0100', help: 'Only for questions about orders' },
    { key: 'b', label: 'Address', value: LONG_NAME },
    {
      key: 'c',
      label: 'Owner',
      menu: <Button variant="quiet" icon={<EllipsisGlyph />} aria-label="More for Owner" />,
    },
  ],
  missing: [{ key: 'd', label: 'Logo', onAdd() {} }],
}
const TREND: SummaryCardBody = { kind: 'trend', values: [3, 5, 4, 8, 9, 7, 12], from: 'May', to: 'November' }
/**
 * Each colour is its own key, so the list may not repeat one. The alt text counts from one:
 * '#0f766e' at index 0 becomes "Colour 1".
 */
const PICTURES: SummaryCardBody = {
  kind: 'thumbnails',
  items: ['#0f766e', '#fde68a', '#1a73e8', '#111'].map((swatch, index) => ({
    key: swatch,
    alt: `Colour ${index + 1}`,
    swatch,
    onOpen() {},
  })),
}
const BODIES: [string, SummaryCardBody][] = [
  ['Orders', ORDERS],
  ['Profile', PROFILE],
  ['Sales', TREND],
  ['Colours', PICTURES],
  ['Notes', { kind: 'text', text: 'They want to be called before noon.', state: 'Draft' }],
]
/**
 * These are spread after body={ORDERS}, so a state that brings a body replaces the table, while
 * 'Failed' and 'Leading on' keep it. The spread is shallow: the empty object of 'To begin with'
 * replaces the shared one whole, and its "Nothing yet" label does not carry over.
 */
const STATES: [string, Partial<SummaryCardProps>][] = [
  ['Failed', { error: true, onRetry() {} }],
  ['Empty', { body: { kind: 'list', items: [] }, action: { label: 'Add', onSelect() {} } }],
  ['To begin with', { body: { kind: 'list', items: [] }, empty: { headline: 'No order yet', actionLabel: 'Add one' } }],
  ['Leading on', { action: { label: 'Set up', href: '#set-up', door: true } }],
]

export default function SummaryCards() {
  // Spread first on every card, so whatever a card sets itself comes later and wins.
  const card = { href: '#all', empty: { label: 'Nothing yet' } }
  return (
    <>
      <Example title="What they show" className="grid items-start gap-4 md:grid-cols-2">
        {BODIES.map(([name, body]) => (
          <SummaryCard
            key={name}
            {...card}
            title={name}
            count={name === 'Orders' ? 1204 : undefined}
            body={body}
            action={name === 'Orders' ? { label: 'Add an order', iconOnly: true, onSelect() {} } : undefined}
          />
        ))}
      </Example>
      <Example title="With more room" className="grid">
        <SummaryCard {...card} title="Profile" body={PROFILE} />
      </Example>
      <Example title="While they load" className="grid items-start gap-4 md:grid-cols-2">
        {BODIES.map(([name, body]) => (
          <SummaryCard key={name} {...card} title={name} body={body} loading loadingRows={2} />
        ))}
      </Example>
      <Example title="Other states" className="grid items-start gap-4 md:grid-cols-2">
        {STATES.map(([name, state]) => (
          <SummaryCard key={name} {...card} title={name} body={ORDERS} {...state} />
        ))}
      </Example>
      <FiveHundred draw={(number) => <SummaryCard {...card} title={`Card ${number}`} body={ORDERS} />} />
    </>
  )
}
