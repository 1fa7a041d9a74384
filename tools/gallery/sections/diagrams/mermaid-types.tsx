/*
 * Draws the starter text of each Mermaid diagram type in a grid, all in the same theme and look.
 * The two selects at the top hold that style in state, and a change reaches each view through its
 * metadata.
 */
import { Select } from '@quendal/design-system/control-select'
import { MERMAID_LOOKS, MERMAID_THEMES } from '@quendal/diagrams/mermaid/runtime/style'
import { DIAGRAM_TYPES } from '@quendal/diagrams/mermaid/source/diagram-types'
import { StandaloneMermaidView } from '@quendal/diagrams/mermaid/views'
import { registerKindHost } from '@quendal/rich-content/host'
import { useState } from 'react'
import { Example } from '../../example'
import { MERMAID_HOST } from '../../samples/mermaid-host'

export const title = 'Mermaid: every type'

registerKindHost(MERMAID_HOST)

/**
 * Value and label are the same word, so 'classic' becomes an option with 'classic' for both.
 */
const optionsOf = (choices: readonly string[]) => choices.map((value) => ({ value, label: value }))

/**
 * The grid fills the width with columns of at least 22rem; the inner min with 100% keeps a column
 * from overflowing a narrower screen.
 */
export default function MermaidTypes() {
  const [theme, setTheme] = useState('auto')
  const [look, setLook] = useState('classic')
  return (
    <>
      <Example title="Style">
        <Select aria-label="Theme" value={theme} onValueChange={setTheme} options={optionsOf(MERMAID_THEMES)} />
        <Select aria-label="Look" value={look} onValueChange={setLook} options={optionsOf(MERMAID_LOOKS)} />
      </Example>
      <div className="grid grid-cols-[repeat(auto-fill,minmax(min(100%,22rem),1fr))] gap-4">
        {Object.entries(DIAGRAM_TYPES).map(([type, { label, starter }]) => (
          <Example key={type} title={label} className="block">
            <StandaloneMermaidView source={starter} metadata={{ theme, look }} viewportMaxHeight={360} />
          </Example>
        ))}
      </div>
    </>
  )
}
