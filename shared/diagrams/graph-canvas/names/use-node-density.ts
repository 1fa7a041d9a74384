import type { Size } from '@quendal/diagrams/layouts/graph'
import type { Node } from '@xyflow/react'
import { useMemo, useState } from 'react'
import { automaticDensity, type BoxFacts, medianCard, namesOf, sizingFor } from '../arrangement/sizes'
import type { NodeDensity } from './density'

interface NodeDensityOptions {
  readonly nodes: readonly Node[]
  nameOf?(node: Node): string | undefined
  /** `more` is the second argument of `sized`. */
  sizeOf?(node: Node, more?: unknown): Size | undefined
  /** Where the person's choice is kept. */
  readonly store?: { read(): unknown; write(density: NodeDensity): void }
  /** Boxes have names, even though nobody here can say which. */
  readonly hasNames?: boolean
}

const NOTHING_MEASURED: BoxFacts['measured'] = new Map()

/** How boxes are shown on a canvas that arranges nothing: as the person has chosen, or else as their names need it. */
export function useNodeDensity({ nodes, nameOf, sizeOf, store, hasNames = false }: NodeDensityOptions) {
  const canHaveNames = nameOf !== undefined || hasNames
  const [chosen, setChosen] = useState((): NodeDensity | undefined => {
    const kept = store?.read()
    return kept === 'cards' || kept === 'names' ? kept : undefined
  })
  const automatic = useMemo((): NodeDensity => {
    const facts: BoxFacts = { measured: NOTHING_MEASURED, nameOf, sizeOf }
    return nameOf ? automaticDensity(namesOf(nodes, facts), medianCard(nodes, facts), undefined) : 'cards'
  }, [nodes, nameOf, sizeOf])
  const density = canHaveNames ? (chosen ?? automatic) : 'cards'
  const setDensity = (next: NodeDensity) => {
    setChosen(next)
    store?.write(next)
  }
  return {
    density,
    setDensity,
    /** For the menu that chooses it. */
    menu: canHaveNames ? { value: density, onChange: setDensity } : undefined,
    /** The box's size as it is shown. */
    sized(node: Node, more?: unknown): Size {
      const facts: BoxFacts = { measured: NOTHING_MEASURED, nameOf, sizeOf: (one) => sizeOf?.(one, more) }
      return sizingFor(nodes, density, false, facts).sizeOf(node)
    },
  }
}
