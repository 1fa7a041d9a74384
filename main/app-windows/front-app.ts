/**
 * The app that the menus act on. `broughtForward` ends with the window focused last, and `open` with the one
 * opened last. While another program is in front, the app that the person left still counts.
 */
export function frontApp(
  focused: string | null,
  otherFocused: boolean,
  broughtForward: readonly string[],
  open: readonly string[],
): string | null {
  if (focused !== null || otherFocused) return focused
  return broughtForward.findLast((key) => open.includes(key)) ?? open.at(-1) ?? null
}
