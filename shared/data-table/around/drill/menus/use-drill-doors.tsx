/*
 * Builds the menu entries that lead from a drill group to its record, and holds which record is
 * being previewed. `valueDoors` turns a group's value into an entity, an id and an address for
 * `doorsFor`, which asks the host what can be opened. Choosing Preview sets the state from which
 * `peek` is drawn, so whoever uses the hook must also render `peek`.
 */
import type { DrillDimension, GroupValue } from '@quendal/data-table/rules/drill/question'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { isScriptAddress, openWindow } from '@quendal/kit/outbound'
import { type ReactNode, useState } from 'react'
import type { DrillMenuEntry } from './menu-entry'

interface Peeked {
  readonly kind: string
  readonly id: string
  readonly href?: string
}

export interface DrillDoors {
  doorsFor(entity?: string, id?: string, href?: string): readonly DrillMenuEntry[]
  /** Where the record can be seen that a group stands for. */
  valueDoors(dimension: DrillDimension | undefined, value: GroupValue): readonly DrillMenuEntry[]
  /** The open preview. */
  readonly peek: ReactNode
}

export function useDrillDoors(): DrillDoors {
  const { resolveEntityDoors, ResourcePeek } = useOrvekDataTableHost()
  const [peeked, setPeeked] = useState<Peeked>()

  const doorsFor: DrillDoors['doorsFor'] = (entity, id, given) => {
    const found = entity && id ? resolveEntityDoors?.(entity, id, given) : undefined
    // Without an answer from the host, the given address alone can still make an Open entry. With
    // one, only the answer's own `href` counts.
    const { href, canPeek, peekKind: kind, menu = [] } = found ?? { href: given }
    // A script address is dropped here, so it makes no Open entry and isn't handed to the preview
    // either.
    const address = href && !isScriptAddress(href) ? href : undefined
    const open: DrillMenuEntry = {
      id: 'open',
      label: 'Open in a new tab',
      icon: 'link',
      onSelect: () => void openWindow(address ?? '', '_blank', 'noopener'),
    }
    const preview: DrillMenuEntry | false = Boolean(canPeek && kind && id && ResourcePeek) && {
      id: 'peek',
      label: 'Preview',
      icon: 'panel-right',
      onSelect: () => setPeeked({ kind: kind ?? '', id: id ?? '', href: address }),
    }
    return [...(address ? [open] : []), ...(preview ? [preview] : []), ...menu]
  }

  const valueDoors: DrillDoors['valueDoors'] = (dimension, value) => {
    if (!dimension) return []
    const door = dimension.doorFor?.(value)
    const own = dimension.entity
    if (!door) return doorsFor(own, value ?? undefined)
    // The group's value serves as the id only where the door names no entity. A door of `{ entity:
    // 'a' }` alone gets no id, so the host isn't asked and only `door.href` can lead on.
    return doorsFor(door.entity ?? own, door.id ?? (door.entity ? undefined : (value ?? undefined)), door.href)
  }

  const peek = peeked && ResourcePeek && <ResourcePeek {...peeked} onClose={() => setPeeked(undefined)} />
  return { doorsFor, valueDoors, peek }
}
