/** Asks the person for a file of this type, and answers its text; nothing when they choose none. */
export function pickTextFile(accept: string): Promise<string | undefined> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept, hidden: true })
  return new Promise<string | undefined>((resolve, reject) => {
    input.addEventListener('cancel', () => resolve(undefined))
    input.addEventListener('change', () => {
      const [file] = input.files ?? []
      if (file) file.text().then(resolve, reject)
      else resolve(undefined)
    })
    // Some engines tell nothing to an input that is no part of the page.
    document.body.append(input)
    input.click()
  }).finally(() => input.remove())
}
