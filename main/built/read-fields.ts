import { readFileSync } from 'node:fs'
import { type Fields, fieldsOf } from '../outside-values'

/** The fields of a JSON file that holds nothing which could not be fetched again. */
export function readFields(file: string): Fields {
  try {
    return fieldsOf(JSON.parse(readFileSync(file, 'utf8')))
  } catch {
    // Missing, unreadable or cut off: all count as a file that was never written.
    return {}
  }
}
