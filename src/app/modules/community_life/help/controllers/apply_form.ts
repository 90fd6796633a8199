import type { Entry } from '@/app/core/navigation/entry';
import { ensureDone } from '@/app/core/utils/ensure_done';
import { once } from '@/app/core/utils/once';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import { helpStands } from '@/app/data/models/mutual_help';
import { applyForHelp, getHelp } from '@/app/data/providers/mutual_help';
import { refreshHelps } from '../open_lists';

export class ApplyForm {
  readonly help;
  readonly text = new TextController();

  constructor(private readonly entry: Entry<'/periphery/circum/apply'>) {
    this.help = entry.args;
  }

  submit = once(async () => {
    const text = this.text.text.trim();
    if (!text) return toast('留言不能为空');
    const { id, point } = this.help;
    await ensureDone(
      () => applyForHelp(id, text),
      async () => (await getHelp(id, point)).stand === helpStands.applied,
    );
    refreshHelps();
    toast('申请帮助成功，等待需求方同意~');
    this.entry.close(true);
  });
}
