import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { ListOption } from './list-option';

@Injectable({ providedIn: 'root' })
export class EnumTranslationService {
  private readonly translate = inject(TranslateService);

  /** `getEnumData(SexEnum, 'SexEnum')` takes the texts from "enum.SexEnum" in the dictionary. */
  async getEnumData<T extends string | number>(enumeration: Record<string, T>, name: string): Promise<ListOption<T>[]> {
    return Promise.all(
      Object.values(enumeration).map(async (value) => new ListOption(value, await this.getText(`enum.${name}`, value))),
    );
  }

  /** Options whose value is the English text itself. @uncalled */
  async getValueOnly(enumeration: Record<string, string | number>, prefix: string): Promise<ListOption<string>[]> {
    const texts = await Promise.all(Object.values(enumeration).map((value) => this.getText(prefix, value)));
    return texts.map((text) => new ListOption(text, text));
  }

  private getText(prefix: string, value: string | number): Promise<string> {
    return firstValueFrom(this.translate.get(`${prefix}.${String(value)}`)) as Promise<string>;
  }
}
