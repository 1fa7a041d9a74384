import type { DirectiveItem } from '@quendal/content-ir/directives'
import { isScriptAddress } from '@quendal/kit/outbound'
import { useMemo } from 'react'
import { useAppNavigate, useReferenceDoor, useResolvedReferenceLabel } from '../host/bindings'
import { firstLine } from '../host/first-line'
import { referenceTextFields } from '../host/references'

const safe = (address: string | null | undefined) => (address && !isScriptAddress(address) ? address : null)

/** What is known now of a thing that an agent names, and how it opens. `place` names the caller in the console. */
export function useReference(item: DirectiveItem, type: string, place: 'chip' | 'card') {
  const fields = useMemo(() => referenceTextFields(item, `${type} ${place}`), [item, type, place])
  const { display, status } = useResolvedReferenceLabel(item, type)
  const name = firstLine(display)
  const door = useReferenceDoor(type, fields, name)
  const href = safe(door.primaryHref)
  return {
    fields,
    display,
    status,
    name,
    description: display.trim().slice(name.length).split(/\s+/).join(' ').trim(),
    navigate: useAppNavigate(),
    // An address that runs a script isn't opened, and then there is nothing else to open.
    canOpen: door.canOpen && (href !== null || !door.primaryHref),
    href,
    newTabHref: safe(door.newTabHref),
    door,
  }
}
