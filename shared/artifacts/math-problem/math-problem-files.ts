/*
 * Writes a math problem to a JSON file and reads one back. Export puts the record under
 * `math_problem`, the place where `mathProblemIn` looks first on import.
 */
import { downloadFile } from '@quendal/kit/download'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { pickTextFile } from '../pick-text-file'
import { type MathProblemRecord, mathProblemIn } from './math-problem-data'

/**
 * Each character other than a-z and digits becomes an underscore of its own: "Area of a Circle!"
 * gives `area_of_a_circle_.json`. A title without any of them, such as one in Cyrillic, falls back
 * to `math_problem.json`.
 */
export function mathProblemFileName(title: string): string {
  const base = /[a-z\d]/i.test(title) ? title.replace(/[^a-z\d]/gi, '_').toLowerCase() : 'math_problem'
  return `${base}.json`
}

/** The file holds the problem as it was written. */
export function exportMathProblemJson(
  record: MathProblemRecord,
  name = mathProblemFileName(textFieldOf(record, 'title')),
): void {
  downloadFile(name, JSON.stringify({ math_problem: record }, null, 2), 'application/json')
}

/**
 * Throws both on text that is not JSON and on JSON that holds no problem, so callers must handle
 * failure.
 */
export function readMathProblemFile(text: string): MathProblemRecord {
  const record = mathProblemIn(JSON.parse(text))
  if (!record) throw new Error('Invalid math problem format')
  return record
}

/** Nothing when the person chooses no file. */
export async function importMathProblemFile(): Promise<MathProblemRecord | undefined> {
  const text = await pickTextFile('.json,application/json')
  return text === undefined ? undefined : readMathProblemFile(text)
}
