/**
 * The engine takes each comma and point in a number field for the decimal sign, so that of "2,000" boxes two would be left.
 * The signs are those with which the person's computer groups digits.
 */
export function keepThousands(groupSigns: readonly string[]): void {
  const grouped = new WeakSet<EventTarget>()
  /** The digits that were put together so far. More groups may follow, but none comes behind four other digits. */
  const joined = new WeakMap<EventTarget, string>()
  // Libraries that watch the field's own value would miss the change.
  const write = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set

  // It comes before the page's own listeners, which then read the number that was meant.
  const read = ({ target: field, data }: InputEvent) => {
    if (!(field instanceof HTMLInputElement) || field.type !== 'number') return
    const [sign] = /[.,]/.exec(data ?? '') ?? []
    if (sign && groupSigns.includes(sign)) grouped.add(field)
    else if (sign) grouped.delete(field)
    const [, before = ''] = /^-?([1-9]\d*)\.\d{3}$/.exec(field.value) ?? []
    if (!grouped.has(field) || !before || (before.length > 3 && before !== joined.get(field))) return
    grouped.delete(field)
    write?.call(field, field.value.replace('.', ''))
    joined.set(field, field.value.replace('-', ''))
  }
  addEventListener('input', (event) => read(event as InputEvent), true)
}
