/** The build leaves this module out of the installer's core. */
export default function LeftOutPart() {
  return <span data-built-part="left-out">The left-out part has arrived.</span>
}
