import { AddOnce } from '@/app/core/utils/add_once';
import type { Int64 } from '@/app/core/utils/json_value';
import { once } from '@/app/core/utils/once';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import type { AroundHelpMessageModel } from '@/app/data/models/around_help';
import { addAroundHelpResponse, isOwnMessage } from '@/app/data/providers/around_help';

interface Parts {
  id: Int64;
  /** The comments on the page. */
  shown: () => AroundHelpMessageModel[];
  /** Fetches the same comments again. */
  read: () => Promise<AroundHelpMessageModel[]>;
  refresh: () => Promise<unknown>;
}

const ownWords = (all: AroundHelpMessageModel[]) => all.filter(isOwnMessage).map(({ content }) => content);
const count = (words: readonly unknown[], word: string) => words.filter((one) => one === word).length;

/** The field for a new comment on a request. */
export class HelpComment {
  readonly text = new TextController();
  /** The field on the screen, set by `TextField`. */
  readonly field: { current: HTMLElement | null } = { current: null };
  private readonly adding = new AddOnce();

  constructor(private readonly parts: Parts) {}

  submit = once(async () => {
    const { id, shown, read, refresh } = this.parts;
    const text = this.text.text.trim();
    if (!text) return toast('评论不能为空');
    // Comments have no ids and may be repeated, so a new one is recognised by how often its text is there.
    this.adding.earlier ??= ownWords(shown());
    const earlier = count(this.adding.earlier, text);
    await this.adding.run(
      () => addAroundHelpResponse(id, text),
      async () => count(ownWords(await read()), text) > earlier,
    );
    toast('评论成功');
    this.text.clear();
    // Hides the keyboard, which would cover the new comment.
    this.field.current?.blur();
    await refresh();
  });
}
