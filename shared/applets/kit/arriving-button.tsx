import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { useArrival } from '@quendal/kit/presses/use-arrival'

/** A button that comes where another one was. It does nothing for a press that was meant for that one. */
export function ArrivingButton(props: ButtonProps) {
  useArrival()
  return <Button data-arriving="" {...props} />
}
