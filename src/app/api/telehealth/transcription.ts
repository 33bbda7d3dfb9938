/**
 * Carries the answer to a transcription request, with a guest's name added.
 */
export interface TranscribeConfirmBody {
  accepted: boolean;
  appointmentUid: string;
}

export interface GuestTranscribeConfirmBody extends TranscribeConfirmBody {
  guestName: string;
}
