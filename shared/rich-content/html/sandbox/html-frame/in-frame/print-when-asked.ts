/** A published page that is opened on its own with `print=1` prints itself, once its letters are there. */
export function printWhenAsked(): void {
  if (window !== window.parent || !new URLSearchParams(location.search).getAll('print').includes('1')) return
  const settleMs = 150
  async function printOnce(): Promise<void> {
    await document.fonts?.ready.catch(() => {})
    setTimeout(() => {
      focus()
      print()
    }, settleMs)
  }
  if (document.readyState === 'complete') void printOnce()
  else addEventListener('load', () => void printOnce(), { once: true })
}
