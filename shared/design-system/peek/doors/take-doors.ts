/*
 * Turns the doors a caller passes into the short lists that are drawn, one for a row and one for a
 * record. Both takers walk the input in order and ask the vocabulary for a door's face. A refused
 * door is reported and skipped, while an acceptable one beyond the limit is reported and ends the
 * walk. What is kept goes through resolved, which joins face and door. A missing list gives an
 * empty one.
 */
import { addressOf } from '../address'
import { tellMistake } from '../mistakes'
import { PEEK_DOORS, type PeekDoor, type PeekDoorFace, peekDoorKey, resolvePeekDoor } from './vocabulary'

export const ROW_DOOR_LIMIT = 2
export const PEEK_MAX_RECORD_DOORS = 3

/** A door as it is drawn. */
export interface ResolvedDoor extends PeekDoorFace, Pick<PeekDoor, 'onClick' | 'href' | 'newTab' | 'busy' | 'menu'> {
  readonly key: string
}

function resolved({ onClick, href, newTab, busy }: PeekDoor, face: PeekDoorFace, key: string): ResolvedDoor {
  // The menu is not carried over here: takeRecordDoors adds it afterwards, so a row door has none.
  return { ...face, key, label: busy ? `${face.label}…` : face.label, onClick, href: addressOf(href), newTab, busy }
}

/**
 * A row may hold two doors of one kind, so the key starts with the place: two edit doors become
 * 0:edit and 1:edit.
 */
export function takeRowDoors(doors: readonly PeekDoor[] | null | undefined): ResolvedDoor[] {
  const taken: ResolvedDoor[] = []
  for (const door of doors ?? []) {
    const face = resolvePeekDoor(door)
    if (!face || face.inMenu) {
      const kinds = Object.entries(PEEK_DOORS).flatMap(([kind, { inMenu }]) => (inMenu ? [] : kind))
      tellMistake(`[Peek] row door "${door.kind}" cannot sit on a row — rows take ${kinds.join(', ')}`)
    } else if (taken.length === ROW_DOOR_LIMIT) {
      tellMistake(`[Peek] more than ${ROW_DOOR_LIMIT} doors on one row — the rest are not drawn`)
      break
    } else taken.push(resolved(door, face, `${taken.length}:${peekDoorKey(door)}`))
  }
  return taken
}

export function takeRecordDoors(doors: readonly PeekDoor[] | null | undefined): ResolvedDoor[] {
  const taken: ResolvedDoor[] = []
  for (const door of doors ?? []) {
    const [face, key] = [resolvePeekDoor(door), peekDoorKey(door)]
    if (!face) {
      tellMistake(
        door.kind === 'action'
          ? `[PeekCard] action door "${door.id}" has no label — an action door names its verb`
          : `[PeekCard] unknown door kind "${door.kind}" — add it to PEEK_DOORS in @quendal/design-system`,
      )
    } else if (taken.some((other) => other.key === key)) {
      // Repeats are tested before the limit, so one that follows three taken doors is skipped
      // without ending the walk.
      tellMistake(`[PeekCard] door "${key}" given twice — each door appears once`)
    } else if (taken.length === PEEK_MAX_RECORD_DOORS) {
      tellMistake(`[PeekCard] more than ${PEEK_MAX_RECORD_DOORS} record doors — "${key}" and the rest are not drawn`)
      break
    } else
      taken.push({
        ...resolved(door, face, key),
        menu: door.kind === 'action' && door.menu?.length ? door.menu : undefined,
      })
  }
  return taken
}
