import type { DirectiveRenderer } from '../directives/renderers'
import { ReferenceChip } from './chip'
import { References } from './references'

/** The things that an agent names, as chips in a line. */
export const ReferenceRenderer: DirectiveRenderer = ({ directive: { items, noun } }) => (
  <span className="inline-flex max-w-full flex-wrap items-center gap-1">
    <References items={items} type={noun} Reference={ReferenceChip} />
  </span>
)
