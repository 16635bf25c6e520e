import { expect, test } from 'vitest'
import { ErrorReply } from '../../backoffice/reply.ts'
import { placeOn, tapTwice } from '../app.ts'
import { address, office, page, serveFrame } from './serve.ts'

serveFrame('frame/Probe.vue')

const nav = (calls: string) => page.evaluate(`void nav.${calls}`)
const order = (id: string) => `open('/pages/order/orderList/orderInfo', { id: '${id}' })`
const shows = (name: string) => page.locator('h1:visible').getByText(name, { exact: true }).waitFor()
const events = () => page.evaluate('events.splice(0).join(", ")')

test('a screen below another of the same route keeps its state', async () => {
  await page.goto(address())
  await shows('home')
  await nav(order('A'))
  await shows('orderInfoA')
  await page.locator('[type=text]:visible').fill('typed')
  await page.locator('.screen:visible').evaluate((screen) => screen.scrollTo(0, 321))
  expect(await events()).toBe('load home, show home, hide home, load orderInfoA, show orderInfoA')

  await nav(order('B'))
  await shows('orderInfoB')
  expect(await page.locator('[type=text]:visible').inputValue()).toBe('')
  await nav('back()')
  await shows('orderInfoA')
  expect(await page.locator('[type=text]:visible').inputValue()).toBe('typed')
  expect(await page.locator('.screen:visible').evaluate((screen) => screen.scrollTop)).toBe(321)
  expect(await events()).toBe(
    'hide orderInfoA, load orderInfoB, show orderInfoB, code orderInfoB, unload orderInfoB, show orderInfoA',
  )
  await expect.poll(() => page.url()).toBe(address('#/pages/order/orderList/orderInfo?id=A'))
})

test('a relaunch closes all screens; going back from the only screen opens the home tab', async () => {
  await page.goto(address())
  await shows('home')
  await nav(order('A'))
  await nav(order('B'))
  await shows('orderInfoB')
  await events()
  await nav(`relaunch('/pages/order/orderList/orderList')`)
  await shows('orderList')
  expect(await events()).toBe('unload home, unload orderInfoA, unload orderInfoB, load orderList, show orderList')
  await expect.poll(() => page.url()).toBe(address('#/pages/order/orderList/orderList'))

  await page.goBack()
  await shows('home')
  await expect.poll(() => page.url()).toBe(address('#/pages/home/home'))
  await page.goBack()
  await expect.poll(() => page.url()).toBe('about:blank')
})

test('an address opens a screen; a reload keeps the stack; a screen can prevent going back', async () => {
  const text = JSON.stringify({ name: '可乐 & 雪碧=?#%+', n: 1 })
  await page.goto(address('#/pages/order/orderList/orderList'))
  await shows('orderList')
  await nav(`open('/pages/order/orderList/orderInfo', { id: 'A', text: ${JSON.stringify(text)} })`)
  await shows('orderInfoA')

  await page.locator('[type=checkbox]:visible').check()
  await page.goBack()
  await expect.poll(() => page.url()).toContain('orderInfo')
  await shows('orderInfoA')

  await page.reload()
  await shows('orderInfoA')
  expect(await page.locator('pre:visible').textContent()).toBe(text)
  expect(await events()).toBe('load orderInfoA, show orderInfoA')
  await page.goBack()
  await shows('orderList')
  await page.goBack()
  await shows('home')

  // Addresses from the service contain unencoded values.
  await nav(`openAddress('/pages/order/orderList/orderInfo?id=C&text={"a":"5% = ?","b":"c & d"}')`)
  await shows('orderInfoC')
  expect(await page.locator('pre:visible').textContent()).toBe('{"a":"5% = ?","b":"c & d"}')
  await nav(`openAddress('/pages/no/such')`)
  await shows('orderInfoC')
})

test('tabs stay loaded; several navigations in a row end at the right screen and address', async () => {
  await page.goto(address())
  await shows('home')
  await nav(`switchTab('/pages/mine/mine')`)
  await shows('mine')
  await nav(`openAddress('../home/home')`)
  await shows('home')
  expect(await events()).toBe('load home, show home, hide home, load mine, show mine, hide mine, show home')

  await nav(`${order('A')}; nav.${order('B')}; nav.${order('C')}; nav.back(2); nav.${order('D')}`)
  await shows('orderInfoD')
  await expect.poll(() => page.url()).toBe(address('#/pages/order/orderList/orderInfo?id=D'))
  await nav(`back(9); nav.${order('E')}`)
  await shows('orderInfoE')
  await page.goBack()
  await shows('home')
})

test('going back closes a popup first; a dialog that opens while a screen closes stays open', async () => {
  await page.goto(address())
  await nav(order('A'))
  await shows('orderInfoA')
  await page.locator('button:visible').getByText('popup').click()
  await page.getByText('in the popup').waitFor()
  await page.goBack()
  await page.getByText('in the popup').waitFor({ state: 'hidden' })
  await shows('orderInfoA')
  await nav(order('B'))
  await page.locator('button:visible').getByText('popup').click()
  await page.getByText('in the popup').last().waitFor()
  await page.evaluate(`history.back(); setTimeout(() => history.back(), 100)`) // while the popup is closing
  await shows('orderInfoA')
  await page.locator('button:visible').getByText('popup').click()
  await page.getByText('in the popup').waitFor()
  await nav(order('C'))
  await shows('orderInfoC')
  await page.goBack() // the popup of the covered screen is ignored
  await shows('orderInfoA')

  await nav(`back(); void vant.showDialog({ message: 'stays' })`)
  await expect.poll(() => page.url()).toBe(address('#/pages/home/home'))
  await page.waitForTimeout(400)
  expect(await page.getByText('stays').isVisible()).toBe(true)
})

test('a second tap within 700 ms does nothing on the screen that appears', async () => {
  await page.goto(address())
  await shows('home')
  await nav(order('A'))
  await shows('orderInfoA')
  const button = page.locator('button:visible')
  const place = await placeOn(button)
  await page.evaluate(`addEventListener('click', (event) => {
    event.stopPropagation()
    nav.back()
  }, { once: true, capture: true })`)
  await tapTwice(page, place, 600, () => shows('home'))
  expect(await page.getByText('in the popup').count()).toBe(0)
  await button.tap()
  await page.getByText('in the popup').waitFor()
})

const request = (name: string, params = '{}', options = '{}') =>
  page.evaluate(`new Promise((done) => {
    const calls = []
    const record = (name) => (value) => calls.push(name + ' ' + (value?.status ?? ''))
    sendRequest('${name}', ${params}, {
      doSuccess: record('success'), doFail: record('fail'), ...${options},
      doComplete: (outcome) => {
        window.lastResponse = performance.now()
        done([...calls, 'complete'].join(', '))
      },
    })
  })`)

test('every request completes; disabled accounts and server errors show a message', async () => {
  await page.goto(address())
  const refuse =
    (status: number, msg = '') =>
    () => {
      throw new ErrorReply(status, msg)
    }
  office.reply('getLogin', refuse(302))
  expect(await request('getLogin')).toBe('success 302, complete')
  office.reply('getCompanyConfiguration', refuse(500, '库存服务忙'))
  expect(await request('getCompanyConfiguration', '{}', '{ errAlert: false }')).toBe('success 500, complete')
  expect(await request('getCompanyConfiguration')).toBe('complete')
  await page.getByText('库存服务忙').waitFor()
  await page.getByRole('button', { name: '确定' }).click()
  office.reply('getCompanyConfiguration', refuse(0))
  expect(await request('getCompanyConfiguration')).toBe('complete')
  await page.route('**/zq/**', (route) => route.abort(), { times: 1 })
  expect(await request('getCompanyConfiguration')).toBe('fail , complete')

  // Three responses report the disabled account: one message, 500 ms after the last, then the sign-in screen.
  await page.evaluate(`localStorage.setItem('zqSysUserInfo', '{"id":7}'); localStorage.setItem('refreshList', 'true')`)
  office.reply('getSysConfig', refuse(302, '账号停用'))
  const pause = page.evaluate(`new Promise((done) => {
    const watch = () => document.body.textContent.includes('账号停用') && done(performance.now() - lastResponse)
    new MutationObserver(watch).observe(document.body, { subtree: true, childList: true })
  })`)
  await Promise.all(Array.from({ length: 3 }, () => request('getSysConfig')))
  expect(await pause).toBeGreaterThan(400)
  await nav(`${order('A')}; void vant.showDialog({ message: 'later' })`) // neither closes the message
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByRole('button', { name: '重新登录' }).click()
  await shows('login')
  expect(await page.evaluate('JSON.stringify(localStorage)')).toBe('{"remberUserAccount":"\\"\\""}')
  await expect
    .poll(() => office.requests.at(-1))
    .toMatchObject({ name: 'delSysUserClientInfo', params: { userId: '7' } })
  expect(office.requests.at(-1)!.headers.interceptsysuserid).toBeUndefined()
  expect(office.requests.at(-2)!.headers).toMatchObject({ interceptsysuserid: '7', isfrommobileadmin: 'true' })
})
