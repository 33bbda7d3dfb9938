import { HttpUrlEncodingCodec } from '@angular/common/http';

/** Writes queries so that a plus sign arrives as a plus sign, never as a blank. */
export class PlusSafeParameterCodec extends HttpUrlEncodingCodec {
  override encodeKey(key: string): string {
    return super.encodeKey(key).replaceAll('+', '%2B');
  }

  override encodeValue(value: string): string {
    return super.encodeValue(value).replaceAll('+', '%2B');
  }
}
