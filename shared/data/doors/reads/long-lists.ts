// An address has a limited length, so a filter over thousands of ids goes out in pieces.
import type { Filters, Where } from '../../rest/client'
import { intercepted } from '../../rest/intercept'

const PIECE_SIZE = 100
export const PIECES_AT_ONCE = 4

export function slices<Value>(values: readonly Value[], size: number): Value[][] {
  return Array.from({ length: Math.ceil(values.length / size) }, (_, at) => values.slice(at * size, (at + 1) * size))
}

/** Each value once, so that no two pieces bring the same row. */
const chunkValues = <Value>(values: readonly Value[], size = PIECE_SIZE) => slices([...new Set(values)], size)

interface LongIn {
  /** Which of the filter's `in` calls it is, from 0. */
  readonly index: number
  readonly values: readonly unknown[]
}

/** Runs the filter against a stand-in that only notes its `in` lists. */
function longIns(where: Where, size: number): LongIn[] | null {
  const lists: unknown[] = []
  const note = (method: PropertyKey) => (_column: unknown, values: unknown) => {
    if (method === 'in') lists.push(values)
    return probe
  }
  const probe = new Proxy({} as Filters, { get: (_, method) => (method === 'then' ? undefined : note(method)) })
  try {
    where(probe)
  } catch {
    // It is sent as written, and fails there if it is wrong.
    return null
  }
  const long = lists.flatMap((values, index) =>
    Array.isArray(values) && new Set(values).size > size ? [{ index, values }] : [],
  )
  return long.length > 0 ? long : null
}

type PieceByCall = ReadonlyMap<number, readonly unknown[]>

function replaying(where: Where, pieces: PieceByCall): Where {
  return (request) => {
    let calls = 0
    return where(
      intercepted(request, (method, args, run) => {
        const piece = method === 'in' && pieces.get(calls++)
        return run(piece ? args.with(1, piece) : args)
      }),
    )
  }
}

/** One filter for each combination of pieces, whose rows never overlap; null when the filter can go as it is. */
export function splitLongIn(where: Where | undefined, size = PIECE_SIZE): Where[] | null {
  const long = where && longIns(where, size)
  if (!long) return null
  let combinations: PieceByCall[] = [new Map()]
  for (const { index, values } of long) {
    const pieces = chunkValues(values, size)
    combinations = combinations.flatMap((chosen) => pieces.map((piece) => new Map(chosen).set(index, piece)))
  }
  return combinations.map((pieces) => replaying(where, pieces))
}

/** The filters that one window is read over; null when one request answers it. */
export function pieceFilters(where: Where | undefined, anyOf: readonly Where[] | undefined): Where[] | null {
  if (!anyOf) return splitLongIn(where)
  return anyOf.flatMap((member) => {
    const both: Where = (request) => member(where ? where(request) : request)
    return splitLongIn(both) ?? [both]
  })
}
