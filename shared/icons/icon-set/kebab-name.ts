/** `ArrowRight` as `arrow-right`, `Tally1` as `tally-1`. Right for most icons; the others stand in a table. */
export function kebabIconName(componentName: string): string {
  return componentName.replace(/(?!^)[A-Z]|(?<=[A-Za-z])\d/g, '-$&').toLowerCase()
}
