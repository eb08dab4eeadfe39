declare module 'x11' {
  type Callback<T> = (error: Error | null, result: T) => void
  interface Client {
    atoms: Record<string, number>
    AllocID(): number
    CreateWindow(id: number, parent: number, x: number, y: number, width: number, height: number): void
    on(event: 'event' | 'error', listener: (event: any) => void): void
    require(extension: string, callback: Callback<any>): void
    InternAtom(existing: boolean, name: string, callback: Callback<number>): void
    GetProperty(
      remove: 0 | 1,
      window: number,
      name: number,
      type: number,
      offset: number,
      length: number,
      callback: Callback<{ data: Buffer }>,
    ): void
    ChangeProperty(mode: number, window: number, name: number, type: number, units: number, data: Buffer): void
    ChangeWindowAttributes(window: number, values: { eventMask: number }): void
    GetWindowAttributes(window: number, callback: Callback<{ mapState: number }>): void
    GetInputFocus(callback: Callback<{ focus: number }>): void
    SendEvent(window: number, propagate: 0 | 1, eventMask: number, event: Buffer): void
    TranslateCoordinates(
      window: number,
      to: number,
      x: number,
      y: number,
      callback: Callback<{ destX: number; destY: number }>,
    ): void
    MapWindow(window: number): void
    UnmapWindow(window: number): void
    terminate(): void
  }
  interface Display {
    client: Client
    screen: { root: number }[]
  }
  const x11: {
    createClient(callback: Callback<Display>): void
    eventMask: Record<string, number>
  }
  export default x11
}
