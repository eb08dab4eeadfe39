import * as P from '#protocol'

/** The state of an entity, which is active by default. */
export class EntityState {
  torvelState: P.Common.State | null
  constructor(state?: P.Common.State) {
    this.torvelState = state ?? null
  }
  get isInactive() {
    return !this.isActive
  }
  get isActive() {
    return this.torvelState?.is !== 'Inactive'
  }
  toTorvel() {
    return this.isActive ? P.Common.State.Active() : P.Common.State.Inactive()
  }
  update(state: P.Common.State) {
    this.torvelState = state
  }
}
