export const MENU_CHOICE_EVENT = 'orvek:menu-choice'

/** Tells what stands around a menu's trigger, such as a drawer that then closes, that something was chosen. */
export function announceMenuChoice(element: Element | null | undefined): void {
  element?.dispatchEvent(new CustomEvent(MENU_CHOICE_EVENT, { bubbles: true }))
}
