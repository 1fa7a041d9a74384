/*
 * Sorts the raw codes of store errors, SQLSTATEs and PGRST codes alike, into the few record codes
 * that callers tell apart. A raw code that stands in no row becomes `internal`.
 */
import type { RecordCode } from '../types'

const RAW_CODES: readonly (readonly [RecordCode, ...string[]])[] = [
  ['unreachable', 'PGRST000', 'PGRST001', 'PGRST002', 'PGRST003'],
  ['timed_out', '57014', '55P03', '40P01'],
  ['stale_write', 'PT409'],
  ['door', '42501', '28000', 'PGRST301', 'PGRST302', 'PGRST303'],
  ['door_absent', 'PGRST202', '42883'],
  ['refused_by_rule', '23514', '23502', 'P0001', '55000'],
  ['invalid_argument', '22023', '22P02', '22P05', '22001', '22003', '22007', '22008'],
  ['not_found', '02000', 'P0002'],
  ['missing_reference', '23503'],
  ['already_exists', '23505'],
  ['not_supported', '0A000'],
  ['store_limit', '54000', '53400'],
  ['store_not_served', '53300', '57P01', '57P02', '57P03', 'PGRST106'],
]

/**
 * Turns the rows around for lookup: '55P03' and '40P01' both lead to `timed_out`. If a raw code
 * stood in two rows, the later row would win.
 */
const BY_RAW_CODE = new Map(RAW_CODES.flatMap(([code, ...raws]) => raws.map((raw) => [raw, code] as const)))

export const NO_ACCESS = '42501'
export const NOT_THERE = '02000'
export const STATEMENT_TIMEOUT = '57014'

/** Without a raw code, no response came. */
export const recordCodeOf = (raw: string | null | undefined): RecordCode =>
  raw ? (BY_RAW_CODE.get(raw) ?? 'internal') : 'unreachable'
