/** The letter that an app without a picture shows. It is a whole character, since half of an emoji draws as a box. */
export function firstLetter(name: string): string {
  const [first = '?'] = name.trim()
  return first.toUpperCase()
}
