/*
 * Holds the current signer in one private signal that others can only read; `isCompleted` is
 * derived from it and is false while there is no signer.
 */
import { computed, Injectable, signal } from '@angular/core';
import { type ESignatureSigner, SignerStatus } from '../../../api/forms/e-signature-form';

/** Who is filling in the form. @uncalled */
@Injectable({ providedIn: 'root' })
export class ESignatureSignerService {
  private readonly current = signal<ESignatureSigner | undefined>(undefined);
  readonly signer = this.current.asReadonly();
  readonly isCompleted = computed(() => this.signer()?.status === SignerStatus.Completed);

  initialize(signer: ESignatureSigner): void {
    // Stores a copy with an empty list where the signatures are null or undefined.
    this.current.set({ ...signer, signerSignatures: signer.signerSignatures ?? [] });
  }

  clear(): void {
    this.current.set(undefined);
  }
}
