export { AtRestSlot } from './at-rest-slot'
export { Button, type ButtonProps } from './button'
export { type ButtonLook, buttonVariants } from './button-variants'
