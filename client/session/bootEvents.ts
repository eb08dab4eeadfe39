import type * as P from '#protocol'
import { unbuilt } from '../unbuilt.ts'

/** Logs an event of the boot stream and hands it to its store. Never fails. */
export const routeBootEvent: (event: P.Aggregate.BootEvent, requester: P.Auth.Requester) => void = unbuilt

/** Fills the stores with everything that the server knows about the signed-in user. */
export const applyBaseline: (baseline: P.Aggregate.Baseline) => void = unbuilt
