import { COLUMN_MIN_PX, isPositive, leastWidth } from './column-widths'

export type Widths = ReadonlyMap<string, number>

export const sumOf = (ids: readonly string[], widthOf: (id: string) => number): number =>
  ids.reduce((sum, id) => sum + widthOf(id), 0)

const each = (ids: readonly string[], widthOf: (id: string) => number): Widths =>
  new Map(ids.map((id) => [id, widthOf(id)]))

interface ShareRequest {
  readonly ids: readonly string[]
  widthOf(id: string): number | undefined
  readonly available: number
  /** Leaves the columns as they are where they are too wide. */
  readonly growOnly?: boolean
  minWidth?(id: string): number | undefined
}

/** The room, shared in proportion to the columns' own widths. None gets less than its least. */
export function shareColumnWidths(request: ShareRequest): Widths | undefined {
  const { ids, available, growOnly = false } = request
  if (ids.length === 0 || !Number.isFinite(available)) return undefined
  const minOf = (id: string) => Math.max(COLUMN_MIN_PX, request.minWidth?.(id) || 0)
  const naturalOf = (id: string) => {
    const width = request.widthOf(id)
    return Math.max(isPositive(width) ? width : COLUMN_MIN_PX, request.minWidth ? minOf(id) : 0)
  }
  if (growOnly && sumOf(ids, naturalOf) >= available) return each(ids, naturalOf)
  if (available <= 0) return undefined

  // A column that would get less than its least is kept at that, which leaves less for the others, and so on.
  const atLeast = new Set<string>()
  const sharing = () => {
    const free = ids.filter((id) => !atLeast.has(id))
    const [left, natural] = [available - sumOf([...atLeast], minOf), sumOf(free, naturalOf)]
    const shareOf = (id: string) => (left > 0 ? Math.floor((naturalOf(id) * left) / natural) : 0)
    return { shareOf, short: free.filter((id) => shareOf(id) < minOf(id)) }
  }
  let pass = sharing()
  while (pass.short.length > 0) {
    for (const id of pass.short) atLeast.add(id)
    pass = sharing()
  }
  const shares = new Map(ids.map((id) => [id, atLeast.has(id) ? minOf(id) : pass.shareOf(id)]))

  const rest = Math.floor(available) - sumOf(ids, (id) => shares.get(id) ?? 0)
  const [widest] = [...shares].sort(([, one], [, other]) => other - one)
  if (widest && rest > 0) shares.set(widest[0], widest[1] + rest)
  return shares
}

interface FitRequest {
  readonly ids: readonly string[]
  widthOf(id: string): number | undefined
  readonly available: number
  floorOf(id: string): number
  /** Columns take up all the room. */
  readonly grow: boolean
  /** The column that tells what the row is: it shrinks last, and gets what is left over. */
  readonly primary?: string
}

export function fitColumnWidths(request: FitRequest): Widths | undefined {
  const { ids, available, grow } = request
  if (ids.length === 0) return undefined
  const ownOf = (id: string) => {
    const width = request.widthOf(id)
    return isPositive(width) ? width : COLUMN_MIN_PX
  }
  const naturalOf = (id: string) => Math.max(ownOf(id), request.floorOf(id) || 0)
  const leastOf = (id: string) => leastWidth(ownOf(id), request.floorOf(id))
  if (!Number.isFinite(available)) return each(ids, naturalOf)
  if (available <= 0) return each(ids, leastOf)

  const primary = ids.find((id) => id === request.primary)
  const natural = sumOf(ids, naturalOf)
  if (natural <= available) {
    if (!grow) return each(ids, naturalOf)
    if (primary === undefined) {
      return shareColumnWidths({ ids, widthOf: naturalOf, available, growOnly: true }) ?? each(ids, naturalOf)
    }
    return each(ids, (id) => naturalOf(id) + (id === primary ? Math.floor(available - natural) : 0))
  }
  if (primary === undefined || ids.length === 1) {
    return shareColumnWidths({ ids, widthOf: naturalOf, available, minWidth: leastOf }) ?? each(ids, naturalOf)
  }
  const others = ids.filter((id) => id !== primary)
  const [left, least] = [available - naturalOf(primary), sumOf(others, leastOf)]
  const shares =
    least <= left
      ? shareColumnWidths({ ids: others, widthOf: naturalOf, available: left, minWidth: leastOf })
      : undefined
  if (shares) return each(ids, (id) => shares.get(id) ?? naturalOf(id))
  const rest = Math.max(leastOf(primary), Math.floor(available - least))
  return each(ids, (id) => (id === primary ? rest : leastOf(id)))
}
