import Gio from 'gi://Gio?version=2.0'
import GLib from 'gi://GLib?version=2.0'
import { PULSE } from '../wire/pulse'

/** The standard streams stay free for whatever the engine and its libraries print. */
const DESCRIPTOR = 3

/** The pipe to the desktop process. `closed` is told when that process has ended, however it did. */
export function openPipe(receive: (line: string) => void, closed: () => void): (line: string) => void {
  const connection = Gio.Socket.new_from_fd(DESCRIPTOR).connection_factory_create_connection()
  const input = new Gio.DataInputStream({ base_stream: connection.get_input_stream(), buffer_size: 65_536 })
  const decoder = new TextDecoder()
  const encoder = new TextEncoder()

  function lineOf(result: Gio.AsyncResult): string | null {
    try {
      const [bytes] = input.read_line_finish(result)
      return bytes && decoder.decode(bytes)
    } catch {
      // A pipe whose other end was killed fails instead of ending.
      return null
    }
  }

  function readOn(): void {
    input.read_line_async(GLib.PRIORITY_DEFAULT, null, (_input, result) => {
      const line = lineOf(result)
      if (line === null) return closed()
      readOn()
      if (line === PULSE) write(line)
      else receive(line)
    })
  }

  function write(line: string): void {
    try {
      // It waits while the pipe is full, which holds back a flood at its source.
      connection.get_output_stream().write_all(encoder.encode(`${line}\n`), null)
    } catch {
      // The desktop process is gone, which the reading side is about to find.
    }
  }

  readOn()
  return write
}
