import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { outdatePresses } from '@quendal/kit/presses/outdated-presses'
import { useLayoutEffect } from 'react'

/** A button that comes where another one was. It does nothing for a press that was meant for that one. */
export function ArrivingButton(props: ButtonProps) {
  useLayoutEffect(outdatePresses, [])
  return <Button data-arriving="" {...props} />
}
