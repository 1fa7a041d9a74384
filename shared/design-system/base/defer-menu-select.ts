/**
 * A select handler that runs once the menu has done its own closing. Run inside it, a handler that opens a dialog
 * would have the closing menu take the keyboard back out of that dialog.
 */
export function deferMenuSelect<Args extends unknown[]>(handler: (...args: Args) => unknown): (...args: Args) => void {
  return (...args) => void setTimeout(() => handler(...args))
}
