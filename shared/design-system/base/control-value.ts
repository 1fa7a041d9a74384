/** Null shows as the empty text, so that the field stays controlled. An absent value leaves it uncontrolled. */
export function controlValue<Value>(value: Value | null): Value | '' {
  return value === null ? '' : value
}
