/** What stands in for an app's picture. It takes a whole character: half of an emoji draws as a box. */
export function firstLetter(name: string): string {
  const [first = '?'] = name.trim()
  return first.toUpperCase()
}
