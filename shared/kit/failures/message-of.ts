import { textOf } from '@quendal/kit/unknown-value'

/** An error's message; any other thrown value as text. */
export function messageOf(thrown: unknown): string {
  return thrown instanceof Error ? thrown.message : textOf(thrown)
}
