import { expect, test } from 'vitest';
import { StackItem } from '@/app/core/navigation/stack_item';
import { services } from '@/app/core/services';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { UserInfoModel } from '@/app/data/models/user_info_model';
import { OwnDraft } from '@/app/data/services/own_draft';
import { TokenService } from '@/app/data/services/token_service';

class Page extends StackItem {}

test('a draft outlives the sign-in for its author only, until they close the form', async () => {
  const tokens = services.put(TokenService, new TokenService());
  const signIn = async (ownerId: number) => {
    await tokens.saveToken(`token ${ownerId}`);
    await tokens.saveUserInfo(UserInfoModel.fromJson({ ownerId }));
  };
  const open = () => {
    const page = new Page();
    const draft = new OwnDraft('post', page);
    const text = new TextController(String(draft.read()?.text ?? ''));
    draft.follow(() => (text.text ? { text: text.text } : undefined));
    return { text, close: () => page.settle() };
  };

  await signIn(7);
  const form = open();
  form.text.text = '银杏黄了';
  await tokens.removeToken();
  // The page is closed by the sign-out.
  form.text.clear();
  form.close();
  await signIn(8);
  const other = open();
  expect(other.text.text).toBe('');
  other.text.text = '包饺子';

  await signIn(7);
  const again = open();
  expect(again.text.text).toBe('银杏黄了');
  again.close();
  await Promise.resolve();
  expect(open().text.text).toBe('');
  await signIn(8);
  expect(open().text.text).toBe('包饺子');
});
