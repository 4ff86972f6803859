/*
 * Moves a delivery trip through its states and stores the notes on it. `trip.state` decides what
 * is still possible, while `trip.record` carries the notes and the status number.
 */
import { complete, isOpen, refuse, run, tripStatus, type Asked, type Rules } from './rules.ts'

type Notes = Asked<{ DITOItem?: { Note1?: string; Note5?: string } }>

/** Actions on a trip as a whole, except its start. */
export const trip: Rules = {
  accept: ({ trip }) => {
    if (trip.state !== 'new') return refuse('Lệnh không còn hiệu lực.')
    trip.state = 'accepted'
  },
  reject: ({ trip, action }: Asked<{ ReasonNote?: string }>) => {
    // `wasAccepted` is worked out before `state` is overwritten: an accepted trip gives true, a
    // new one false.
    Object.assign(trip, { wasAccepted: trip.state !== 'new', state: 'rejected' })
    trip.record.Note1 = action.ReasonNote
  },
  /** The trip is offered once more, like a new one. */
  pauseTrip: ({ trip }) => {
    trip.state = 'paused'
    trip.record.StatusOfDITOMasterID = tripStatus.planned
  },
  unPauseTrip: run,

  checkCompleteTrip: ({ trip }) => {
    if (trip.record.ListLocation.some(isOpen))
      return refuse('Còn điểm chưa rời, chuyến chưa thể hoàn thành.', 'OpenLocation')
  },
  completeTrip: complete,
  completemaster: complete,

  opsNoteRead: ({ trip }) => void (trip.record.IsOpsNoteRead = true),
  // Shares `Note1` with the reason of `reject`, so the later one replaces the earlier. A missing
  // `DITOItem` clears the note.
  notedriver: ({ trip, action }: Notes) => void (trip.record.Note1 = action.DITOItem?.Note1),
  notesubdriver: ({ trip, action }: Notes) => void (trip.record.Note5 = action.DITOItem?.Note5),
}
