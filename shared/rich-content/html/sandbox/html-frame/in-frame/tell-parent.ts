export type TellParent = (message: Readonly<Record<string, unknown>>) => void

export function tellParent(message: Readonly<Record<string, unknown>>): void {
  try {
    parent.postMessage(message, '*')
  } catch {
    // The framed page goes on without an answer.
  }
}
